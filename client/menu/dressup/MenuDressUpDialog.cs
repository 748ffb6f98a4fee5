/*
 * Shows one dialog in two forms: a question with a cancel button before a cut, and a result that
 * lists changed values. OpenScene packs its arguments into an Opening and hands it to the active
 * scene; OnInitializeEnd unpacks it, keeps the two callbacks and lets updateView switch the
 * objects for the form. Both buttons end in Close, which runs the matching callback while the
 * dialog is still open and closes the scene afterwards.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Asks before a body is cut, and tells afterwards which of its values have changed.</summary>
[SceneBehaviour]
public sealed class MenuDressUpDialog : Component
{
    public enum DialogType
    {
        Confirm,
        Result,
        Num,
    }

    /// <summary>
    /// Travels as the scene's argument from OpenScene to OnInitializeEnd, which looks for exactly
    /// this type.
    /// </summary>
    private sealed record Opening(
        DialogType Type,
        List<StatusViewInfo> Before,
        List<StatusViewInfo> After,
        Action? OnExecute,
        Action? OnCanceled,
        string Materials = ""
    );

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private GameObject m_obj_confirm = null!;

    [SceneData]
    private Label m_text_confirm = null!;

    [SceneData]
    private GameObject m_obj_cancel_button = null!;

    [SceneData]
    private ButtonEx m_button_execute = null!;

    [SceneData]
    private TextTableText m_text_execute_button = null!;

    [SceneData]
    private RectTransform m_obj_skill_plate_content = null!;

    /// <summary>
    /// Null until the scene is initialised and again once a button was answered; Close takes a null
    /// as the sign to do nothing.
    /// </summary>
    private SceneObject? m_scene_object;
    private Action? m_execute_action,
        m_on_canceled;

    /// <param name="materials">What the cut uses up, in words.</param>
    public static SceneRequest? OpenScene(
        DialogType dialog_type,
        List<CustomizeEffect>? effect_list,
        Action? execute_action,
        Action? on_canceled,
        string materials = ""
    ) => OpenScene(dialog_type, effect_list, before_list: null, after_list: null, execute_action, on_canceled, materials);

    /// <summary>
    /// Returns null when no scene is active. Missing lists become empty ones, so that updateView
    /// can walk them.
    /// </summary>
    public static SceneRequest? OpenScene(
        DialogType dialog_type,
        List<CustomizeEffect>? effect_list,
        List<StatusViewInfo>? before_list,
        List<StatusViewInfo>? after_list,
        Action? execute_action,
        Action? on_canceled,
        string materials = ""
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.DressUpDialog,
                new Opening(dialog_type, before_list ?? [], after_list ?? [], execute_action, on_canceled, materials)
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without an Opening as first argument the dialog becomes a question whose buttons merely
        // close it.
        Opening given = arg.FirstOrDefault() as Opening ?? new Opening(DialogType.Confirm, [], [], OnExecute: null, OnCanceled: null);
        m_execute_action = given.OnExecute;
        m_on_canceled = given.OnCanceled;
        m_text_confirm.Text = TextTable.GetText("TEXT_ID_UI_CONFIRM_CUT", given.Materials);
        updateView(given.Type == DialogType.Result, given.Before, given.After);
    }

    private void updateView(bool is_result, List<StatusViewInfo> before_list, List<StatusViewInfo> after_list)
    {
        // Values are paired by paramUnitsId, and a plate is made where the correction differs: 120
        // before and 126 after gives one, 120 and 120 gives none. A value missing from before_list
        // gets no plate either.
        foreach (StatusViewInfo after in after_list)
            if (
                before_list.Find(one => one.ItemRaceParamUnits.paramUnitsId == after.ItemRaceParamUnits.paramUnitsId) is { } before
                && before.Correction != after.Correction
            )
                MenuUpgradeResultSkillPlate.Instantiate(m_obj_skill_plate_content)?.ChangeInfo(before, after);
        m_obj_skill_plate_content.GameObject.SetActive(is_result);
        m_text_title.text = is_result ? "TEXT_ID_FINISH_LIGHTENING" : "TEXT_ID_CONFIRM_LIGHTENING";
        m_text_execute_button.text = is_result ? "TEXT_ID_OK" : "TEXT_ID_EXECUTE_LIGHTENING";
        m_obj_confirm.SetActive(!is_result);
        m_obj_cancel_button.SetActive(!is_result);
        // A result has no cancel button, so escape falls to this one; in a question escape must
        // not start the cut.
        m_button_execute.IsClickOnEscape = is_result;
        KeyTouch.Set(m_button_execute.GameObject, is_result);
    }

    public void OnClickedButtonExecute() => Close(m_execute_action, OutGame_SE.Menu_General_Normal_Decide);

    public void OnClickedButtonClose() => Close(m_on_canceled, OutGame_SE.Menu_General_Tap_Cancel);

    /// <summary>Answers once, however often the keys are hit while it closes.</summary>
    private void Close(Action? answer, int sound)
    {
        if (m_scene_object is not { } scene)
            return;
        // Cleared before the callback runs, so that a second hit, or a call from within the
        // callback, finds null and returns.
        m_scene_object = null;
        answer?.Invoke();
        SoundUtility.PlayMenuSE(sound);
        scene.CloseSelfScene();
    }
}
