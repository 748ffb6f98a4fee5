/*
 * Edits a team's name, short name, comment, emblem and three dropdown settings, either to found a
 * team or to change the player's own. Setup picks the mode, fills the form and keeps a snapshot of
 * it, with which leaving later finds unsaved changes. Texts pass through a dialog and a check by
 * the server before an Entry takes them, and the emblem comes from its own dialog. OK sends the
 * whole form: founding goes through a confirmation, changes go directly. Disbanding is separate
 * and first makes sure that no other member is left.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>Founds a team, or changes the one that the player leads; a leader can also disband it.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamCreate : MenuScreen
{
    public enum SceneType
    {
        Create,
        Settings,
        Num,
    }

    /// <summary>One of the three texts: what the server knows it as, and what stands there while it is empty.</summary>
    private sealed class Entry(Label label, NgWordCheckType type, int limit, string placeholder, string done)
    {
        public readonly NgWordCheckType Type = type;
        public readonly int Limit = limit;
        public readonly string Done = done;
        /// <summary>
        /// Taken once, before Set fades the label, so that the full colour can be restored.
        /// </summary>
        private readonly Color m_color = label.Color;

        public string Text { get; private set; } = "";
        public bool IsEmpty => Text.Length == 0;

        /// <summary>
        /// Blank input counts as empty. The label then shows the placeholder at half opacity while
        /// Text stays empty, so a placeholder is never taken for the team's own words.
        /// </summary>
        public void Set(string? text)
        {
            Text = string.IsNullOrWhiteSpace(text) ? "" : text;
            label.Text = IsEmpty ? TextTable.GetText(placeholder) : Text;
            label.Color = IsEmpty ? m_color with { A = 0.5f } : m_color;
        }
    }

    /// <summary>
    /// The lengths are handed to the input dialogs, which is where they take effect; Check doesn't
    /// measure the text again.
    /// </summary>
    private const int TEAM_NAME_MAX = 18,
        TEAM_NAME_ABBREVIATION_MAX = 4,
        TEAM_COMMENT_MAX = 100,
        COMMENT_LINES = 6;
    private const string CREATE = "TEXT_ID_TEAM_NOT_JOIN_HOME_CREATE_TEAM_",
        DISSOLUTION = "TEXT_ID_TEAM_LEADER_HOME_DISSOLUTION_";

    [SceneData]
    private Dropdown m_dropdown_policy = null!,
        m_dropdown_receptionist = null!,
        m_dropdown_region = null!;

    [SceneData]
    private Label m_text_name = null!,
        m_text_abbreviation = null!,
        m_text_comment = null!,
        m_text_name_final = null!;

    [SceneData]
    private GameObject m_rect_team_name = null!,
        m_rect_team_name_final = null!;

    [SceneData]
    private Image m_image_emblem = null!;

    [SceneData]
    private GameObject m_obj_title_create = null!,
        m_obj_title_settings = null!,
        m_obj_team_delete_button = null!;
    private MenuTeamManager m_manager = null!;
    private SceneType m_select_scene_type;
    private SceneID m_back_sceneid;
    private Entry m_name = null!,
        m_abbreviation = null!,
        m_comment = null!;
    /// <summary>
    /// Founding starts with the first emblem of the list, Emblem101.
    /// </summary>
    private string m_select_emblem = TeamEmblemPlate.EmblemNameList[0],
        m_written_at_first = "";

    /// <summary>
    /// All that can be edited, as one string to compare with m_written_at_first. A new field has to
    /// be added here or its changes are lost without a question. Moving the region from 0 to 2
    /// makes the strings differ, and moving it back makes them equal again.
    /// </summary>
    private string Written =>
        string.Join(
            '\n',
            m_name.Text,
            m_abbreviation.Text,
            m_comment.Text,
            m_select_emblem,
            m_dropdown_policy.Value,
            m_dropdown_receptionist.Value,
            m_dropdown_region.Value
        );

    private sealed record Opening(MenuTeamManager? Manager, SceneID Back);

    public static SceneRequest? ChangeScene(MenuTeamManager? manager, SceneID back_scene_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamCreate, new Opening(manager, back_scene_id));

    /// <summary>
    /// Without an Opening the way back is the team's top. The footer's buttons get the same
    /// question about unsaved changes as the cancel key.
    /// </summary>
    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, m_scene_object);
        m_back_sceneid = opening?.Back ?? SceneID.TeamTop;
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { prev_clicked_change_scene_button = AskToLeave });
    }

    protected override void Setup()
    {
        // The mode follows from whether the player is in a team, not from what the caller asked
        // for.
        m_select_scene_type = m_manager.IsTeamJoin() ? SceneType.Settings : SceneType.Create;
        bool is_settings = m_select_scene_type == SceneType.Settings;
        // The three entries must exist before the emblem is shown or Written is read, since both
        // use their texts.
        m_name = new(m_text_name, NgWordCheckType.TeamName, TEAM_NAME_MAX, "TEXT_ID_TEAM_DEFAULT_TEAM_NAME", CREATE + "TEAM_NAME_UPDATE");
        m_abbreviation = new(
            m_text_abbreviation,
            NgWordCheckType.TeamNameAbbreviation,
            TEAM_NAME_ABBREVIATION_MAX,
            "TEXT_ID_TEAM_DEFAULT_INITIAL",
            CREATE + "INITIAL_UPDATE"
        );
        m_comment = new(
            m_text_comment,
            NgWordCheckType.Comment,
            TEAM_COMMENT_MAX,
            "TEXT_ID_TEAM_DEFAULT_COMMENT",
            CREATE + "COMMENT_UPDATE"
        );
        // Null when founding, so the lines below fall back to empty texts and to 0 in the
        // dropdowns.
        Team? team = is_settings ? m_manager.TeamInfo : null;
        m_name.Set(team?.name);
        m_abbreviation.Set(team?.shortName);
        m_comment.Set(team?.comment);
        m_text_name_final.Text = team?.name ?? "";
        // A team without an emblem keeps the default, so that there is a picture to show and a
        // name to send.
        if (team?.emblem is { Length: > 0 } emblem)
            m_select_emblem = emblem;
        Fill(m_dropdown_policy, m_manager.PolicyTextList, team?.policy ?? 0);
        Fill(m_dropdown_receptionist, m_manager.ReceptionistTextList, team?.status ?? 0);
        Fill(m_dropdown_region, m_manager.RegionTextList, team?.region ?? 0);
        m_rect_team_name.SetActive(!is_settings); // a name stays
        m_rect_team_name_final.SetActive(is_settings);
        m_obj_title_create.SetActive(!is_settings);
        m_obj_title_settings.SetActive(is_settings);
        m_obj_team_delete_button.SetActive(is_settings && m_manager.GetMyTeamPosition() == Position.Leader);
        ShowEmblem();
        // Has to come last: taken before the fields are filled, the filling itself would count as
        // a change.
        m_written_at_first = Written;
    }

    private static void Fill(Dropdown dropdown, List<string> options, int value)
    {
        dropdown.Options = options;
        dropdown.Value = value;
        dropdown.RefreshLook();
        // Added after the value is set, so that only the player's own choices are heard, not the
        // filling.
        dropdown.Changed.AddListener(static _ => SoundUtility.PlayMenuSE_NORMALDECIDE());
    }

    /// <summary>
    /// The short name is part of the picture, so this is called after a change of text as well as
    /// of emblem.
    /// </summary>
    private void ShowEmblem() =>
        InstantiateTeamEmblem(m_image_emblem, m_select_emblem, m_abbreviation.Text, TeamEmblemPlate.EmblemSize.Middle);

    // Texts: the server looks at each before it stands there.

    public void OnClickedButtonEditTeamName()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForName(m_name, m_name.Text, CREATE + "TEAM_NAME_TITLE", CREATE + "CANNOT_CHANGE");
    }

    public void OnClickedButtonEditTeamNameAbbreviation()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForName(m_abbreviation, m_abbreviation.Text, CREATE + "INITIAL_TITLE", CREATE + "INITIAL_DESCRIPTION");
    }

    public void OnClickedButtonEditTeamComment()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForComment(m_comment.Text);
    }

    /// <summary>
    /// A refused text opens the same dialog again with what was typed, so the player can mend it
    /// instead of starting over. The entry keeps its former text until one is accepted.
    /// </summary>
    private void AskForName(Entry entry, string text, string title, string note) =>
        MenuUtility.OpenSceneNaming(
            title,
            entry.Limit,
            text,
            entered => Check(entry, entered, () => AskForName(entry, entered, title, note)),
            add_limit_text: note,
            flag_arrow_zero_length: true
        );

    /// <summary>
    /// Works like AskForName, with a dialog that also knows the label and its number of lines.
    /// </summary>
    private void AskForComment(string text) =>
        MenuCommentDialog.OpenScene(
            CREATE + "COMMENT_TITLE",
            m_comment.Limit,
            text,
            TextTable.GetText("TEXT_ID_INPUT_TEXT_CAUTION_ONLINE", TextTable.GetText(CREATE + "COMMENT_TITLE")),
            entered => Check(m_comment, entered, () => AskForComment(entered)),
            target_text: m_text_comment,
            target_text_line_count: COMMENT_LINES
        );

    /// <param name="on_refused">The server doesn't want the text; not called when it couldn't be asked.</param>
    private void Check(Entry entry, string text, Action on_refused)
    {
        // Clearing a text needs no check by the server. An empty name gets through here too, but
        // OK turns it down.
        if (string.IsNullOrWhiteSpace(text))
        {
            Set();
            return;
        }
        // There are three outcomes: accepted text is set and confirmed, refused text goes back to
        // its dialog, and after a network failure the entry simply stays as it was.
        m_manager.RequestTeamNgWordCheck(text, entry.Type, answer =>
        {
            if (answer.accepted)
            {
                Set();
                MenuUtility.InstantiateMessageBoxOk(entry.Done);
            }
            else if (!answer.network_failed)
                on_refused();
        });

        void Set()
        {
            entry.Set(text);
            ShowEmblem();
        }
    }

    public void OnClickedButtonChangeEmblem()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Declared first because the callback uses the variable. It runs only when the player
        // confirms, by which time the dialog has been assigned.
        TeamEmblemSelectDialog? dialog = null;
        // The sprite list is empty, so each plate loads its picture by name.
        dialog = TeamEmblemSelectDialog.Instantiate(
            new TeamEmblemSelectDialog.Arg(TeamEmblemPlate.EmblemNameList, m_abbreviation.Text, m_select_emblem, [], () =>
            {
                m_select_emblem = dialog!.GetSelectEmblemImageName;
                ShowEmblem();
            })
        );
    }

    // Founding, changing, disbanding

    public void OnClickedButtonOk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Read once, so that the confirmation shows the same three values that the request for a
        // new team sends.
        int policy = m_dropdown_policy.Value;
        int receptionist = m_dropdown_receptionist.Value;
        int region = m_dropdown_region.Value;
        // Checked in both modes, though only founding sends the name; a change goes out under the
        // team's id, as the name stays. The leader returns only after a success, and a failure
        // leaves the form as it was filled in.
        if (m_name.IsEmpty)
            MenuUtility.InstantiateMessageBoxOk(CREATE + "NAME_IS_EMPTY", on_finished: null, CREATE + "TITLE");
        else if (m_select_scene_type == SceneType.Settings)
            m_manager.RequestTeamSet(
                m_manager.TeamInfo!.userTeamId,
                m_abbreviation.Text,
                m_select_emblem,
                m_comment.Text,
                policy,
                receptionist,
                region,
                is_done =>
                {
                    if (is_done)
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_LEADER_HOME_TEAM_SETTING_CHANGE_DONE", GoBack);
                }
            );
        else
            TeamCreateConfirmationDialog.Instantiate(
                new TeamCreateConfirmationDialog.Arg(
                    m_name.Text,
                    m_abbreviation.Text,
                    m_select_emblem,
                    m_comment.Text,
                    m_manager.GetPolicy(policy),
                    m_manager.GetReceptionist(receptionist),
                    m_manager.GetRegion(region),
                    () =>
                        m_manager.RequestTeamCreate(
                            m_name.Text,
                            m_abbreviation.Text,
                            m_select_emblem,
                            m_comment.Text,
                            policy,
                            receptionist,
                            region,
                            is_done =>
                            {
                                // The form stays open after a failure, with everything still in
                                // it, so the player can try again.
                                if (!is_done)
                                    return;
                                MenuUtility.InstantiateMessageBoxOk(CREATE + "CREATION_DONE", () =>
                                    MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false)
                                );
                            }
                        )
                )
            );
    }

    public void OnClickedButtonCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // The answer comes through a callback because a question may have to be shown first; on a
        // no the form stays.
        AskToLeave(leaves =>
        {
            if (leaves)
                GoBack();
        });
    }

    private void AskToLeave(Action<bool> on_answer)
    {
        // With nothing changed the answer is yes at once and no dialog appears.
        if (Written == m_written_at_first)
            on_answer(true);
        else
            MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_TEAMREPAIR_RENTAL_CONFIRM", on_answer)?.WarnOfLoss();
    }

    private void GoBack()
    {
        // Only a change of settings that was opened from the team's home goes back there. Founding
        // leads to the top even if TeamHome was given as the way back.
        if (m_select_scene_type == SceneType.Settings && m_back_sceneid == SceneID.TeamHome)
            MenuTeamHome.ChangeScene(m_manager);
        else
            MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
    }

    public void OnClickedButtonDelete()
    {
        // Comes before the count of members, so a team in a battle is turned away without a
        // request.
        if (m_manager.IsFighting)
        {
            MenuUtility.InstantiateMessageBoxOk(DISSOLUTION + "FAILED_TEAM_BATTLE");
            return;
        }
        // A count above 1 may be out of date, so it is asked for again below. Otherwise the
        // question can come right away.
        if (m_manager.TeamInfo is not { memberCount: > 1 })
        {
            AskToDisband();
            return;
        }
        // With the cached answer still there, the request could give back the same old count.
        HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>(); // the others may have left since
        m_manager.RequestTeamHome(
            is_known =>
            {
                // The player may have left the screen while the answer was on its way, and no
                // question should appear then.
                if (!is_known || IsDestroyed)
                    return;
                // Only a count of exactly 1 goes on; with 2 or more the leader is told that others
                // are still there.
                if (m_manager.TeamInfo is { memberCount: 1 })
                    AskToDisband();
                else
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_DISBAND_NOT_ALONE");
            },
            pointcheck: false
        );
    }

    private void AskToDisband()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        string question = TextTable.GetText(DISSOLUTION + "CONFIRM_DESCRIPTION");
        // The waiting time for founding a new team is told only if there is one: 3 days add a
        // second line with the 3, while 0 adds nothing.
        if (m_manager.GetCreateTeamRestrictionDay() is > 0 and int days)
            question += "\n" + TextTable.GetText(CREATE + "RESTRICTION", days);
        // The request goes out only on agreement. After a success the message comes first and the
        // top opens once it is closed; after a failure the screen stays.
        Confirm(question, DISSOLUTION + "CONFIRM_TITLE", () => m_manager.RequestTeamDelete(m_manager.TeamInfo!.userTeamId, is_done =>
            {
                if (is_done)
                    MenuUtility.InstantiateMessageBoxOk(DISSOLUTION + "DONE", () =>
                        MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false)
                    );
            }))
            ?.WarnOfLoss();
    }
}
