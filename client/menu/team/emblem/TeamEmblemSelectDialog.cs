/*
 * Lets the player pick an emblem from a scrolling row, with a large preview of the current choice.
 * Instantiate opens the dialog and starts Fill, which builds the plates, then the preview, and
 * then clicks the plate of the emblem in use. Each click leads to Select, which moves the mark and
 * changes the preview. The caller learns of the choice only through OnExecute, in which it reads
 * GetSelectEmblemImageName.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>The choice of a team's emblem: all of them in a row to scroll, and the chosen one large above it.</summary>
public sealed class TeamEmblemSelectDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamEmblemSelectDialog";

    /// <param name="EmblemSpriteList">One for each name; those that are missing are loaded.</param>
    public sealed record Arg(
        List<string> NameList,
        string Abbreviation,
        string SelectName,
        List<Sprite?> EmblemSpriteList,
        Action? OnExecute
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_plate_parent = null!;

    [SceneData]
    private Image m_main_emblem_image = null!;
    private readonly List<TeamEmblemPlate> m_team_emblem_plate_list = [];
    private TeamEmblemPlate? m_select_team_emblem_plate,
        m_preview;
    private Arg m_arg = null!;

    /// <summary>
    /// Until a plate has been selected this gives the name that the dialog was opened with.
    /// </summary>
    public string GetSelectEmblemImageName => m_select_team_emblem_plate.OrNull()?.GetEmblemImageName ?? m_arg.SelectName;

    public static TeamEmblemSelectDialog? Instantiate(Arg arg)
    {
        TeamEmblemSelectDialog? made = OwnDialog.Open<TeamEmblemSelectDialog>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.StartRoutine(made.Fill());
        return made;
    }

    private IEnumerator Fill()
    {
        m_animator.Speed = 0; // comes in when all stands
        for (int i = 0; i < m_arg.NameList.Count; i++)
        {
            var arg = new TeamEmblemPlate.Arg(
                m_arg.NameList[i],
                m_arg.Abbreviation,
                TeamEmblemPlate.EmblemSize.Normal,
                m_plate_parent,
                is_select: true,
                m_arg.EmblemSpriteList.ElementAtOrDefault(i)
            );
            if (TeamEmblemPlate.Instantiate(arg) is not { } plate)
                continue;
            // Added after the plate is made, since the listener needs the plate itself.
            arg.OnSelected.AddListener(() => Select(plate));
            m_team_emblem_plate_list.Add(plate);
        }
        yield return null;
        // Has to exist before the click below, because Select writes the choice into it.
        m_preview = TeamEmblemPlate.Instantiate(
            new TeamEmblemPlate.Arg(m_arg.SelectName, m_arg.Abbreviation, TeamEmblemPlate.EmblemSize.Big, m_main_emblem_image.RectTransform)
        );
        // A name that isn't in the list gives -1, which Math.Max turns into the first entry.
        int index = Math.Max(0, m_arg.NameList.IndexOf(m_arg.SelectName));
        // Goes the way of a real click, so mark, preview and selection are set in one place.
        if (index < m_team_emblem_plate_list.Count)
            m_team_emblem_plate_list[index].OnClickedButton();
        // Index 25 of 100 names gives 25 / 99, about 0.25 of the way. A single name would divide
        // by zero, so fewer than 2 stay at 0.
        m_scroll_rect.NormalizedPosition = new Vector2(m_arg.NameList.Count < 2 ? 0 : index / (m_arg.NameList.Count - 1f), 1);
        yield return null;
        m_animator.Speed = 1;
    }

    private void Select(TeamEmblemPlate plate)
    {
        m_preview.OrNull()?.Change(plate.GetEmblemImageName, m_arg.Abbreviation, plate.GetArg.EmblemSprite);
        // The old mark goes before the new one comes; the other way round, a second click on the
        // same plate would leave it unmarked.
        m_select_team_emblem_plate.OrNull()?.SetSelectImageActive(false);
        m_select_team_emblem_plate = plate;
        plate.SetSelectImageActive(true);
    }

    public void OnClickedButtonExecute()
    {
        // Runs before the dialog closes, as the caller still reads the selection from it.
        m_arg.OnExecute.SafeInvoke();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        this.CloseDialog(m_animator);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseDialog(m_animator);
    }
}
