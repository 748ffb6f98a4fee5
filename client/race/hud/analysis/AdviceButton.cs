/*
 * Puts a button and a one-line summary on a result screen and opens the full advice from there.
 * SetAdviceText comes first: it stores the texts, the hints and the parent scene and wires the
 * tap. OpenAdviceDialog does from code what a tap does. Both end in OpenAdvice, where IsLockAdvice
 * keeps a second one from opening until the first has finished.
 */
using System.Text.RegularExpressions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Opens the advice of a result; one line of it stands beside.</summary>
public sealed partial class AdviceButton : Component
{
    [SceneData]
    private Button m_advice_button = null!;

    [SceneData]
    private Label? m_simple_advice;

    private SceneObject? m_parent_scene;
    private List<string> m_advice_text_list = [];
    private List<RaceResultAdviceHintsTipsUrl>? m_race_result_advice_hints_tips_url_list;

    /// <summary>Set while the advice is on screen; screens set it too while one of their own windows is.</summary>
    public bool IsLockAdvice { get; set; }

    public void SetAdviceText(
        SceneObject? parent_scene,
        List<string>? advice_text_list,
        List<RaceResultAdviceHintsTipsUrl>? hints_tips_url_list,
        string short_advice_text
    )
    {
        // Never left empty, because the summary below reads entry 0 when no short text is given.
        m_advice_text_list = advice_text_list is { Count: > 0 } ? advice_text_list : ["TEXT_ID"];
        m_parent_scene = parent_scene;
        m_race_result_advice_hints_tips_url_list = hints_tips_url_list;
        if (m_advice_button.GameObject.GetComponentInChildren<Label>(includeInactive: true) is { } label)
            label.Text = TextTable.GetText("TEXT_ID_LABO_RESULT_ADVICE");
        // Without a parent scene there is nothing to open the advice in, so the tap gets no
        // listener.
        m_advice_button.Clicked.SetListener(parent_scene == null ? null : OpenAdvice);
        if (m_simple_advice != null)
            m_simple_advice.Text = Summary(short_advice_text.Length > 0 ? short_advice_text : m_advice_text_list[0]);
    }

    public void SetDisableAdvice() => m_advice_button.GameObject.SetActive(false);

    public void OpenAdviceDialog()
    {
        // A button hidden by SetDisableAdvice keeps the advice shut here too.
        if (m_advice_button is { GameObject.ActiveSelf: true })
            OpenAdvice();
    }

    /// <summary>On one line, without the marks of a talk.</summary>
    internal static string Summary(string text_id)
    {
        if (text_id.Length == 0)
            return "";
        // Line breaks go in both forms, as typed backslash pairs and as real characters; no space
        // takes their place. Tags go after that: Good[x] lap becomes Good lap.
        string text = TextTable.GetText(text_id).Replace("\\r", "").Replace("\\n", "").Replace("\r", "").Replace("\n", "");
        return SquareTags().Replace(AngleTags().Replace(text, ""), "");
    }

    private void OpenAdvice()
    {
        if (IsLockAdvice || m_parent_scene == null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        SceneRequest opened = m_race_result_advice_hints_tips_url_list is { Count: > 0 } hints
            ? m_parent_scene.OpenScene(SceneID.RaceAdviceDialog, hints, m_advice_text_list)
            : m_parent_scene.OpenScene(SceneID.Talk, new TalkScene.Arg().SetTexts(m_advice_text_list));
        IsLockAdvice = true;
        opened.AddFinishedEvent(_ => IsLockAdvice = false);
    }

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex AngleTags();

    [GeneratedRegex(@"\[[^\]]*\]")]
    private static partial Regex SquareTags();
}
