/*
 * Shows a ranking in a scrolling list whose rows are filled on demand. Instantiate opens the
 * dialog and setArg prepares the texts, the row callback and the row count. The callback leads to
 * updateRacerPlate, which asks the caller's ReturnRacerParameter for the racer of a place. With a
 * NewRank the list first plays ShowRankChange, and the OK button stays locked until that routine
 * ends; otherwise it may jump to FirstSeen.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The racers of a ranking in a dialog. When the player has climbed, the rows show how.</summary>
public sealed partial class UserCupUserListDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupUserListDialog";

    public sealed class Arg
    {
        public string Title = "",
            Period = "";
        /// <summary>
        /// Number of rows, and the length of the order that RankChange works on.
        /// </summary>
        public int UserNum;

        /// <summary>Gets a place from 0, and whether teams are shown.</summary>
        public Func<int, bool, UserCupRacerPlate.SetupParams?>? ReturnRacerParameter;
        public Action? OnFinished;

        /// <summary>0 = nothing has changed.</summary>
        public int NewRank;

        /// <summary>0 = the player had no place before.</summary>
        public int OldRank;

        /// <summary>From 0; stands in the middle of the view at first. Less for the top of the list.</summary>
        public int FirstSeen = -1;
        public bool IsHeaderHide;
        public string NoItemText = TextTable.GetText("TEXT_ID_ENTRY_HOME_NOTHING");

        /// <summary>Gives each row its team's emblem.</summary>
        public List<TeamBattleHijackRaceResultRanking>? TeamBattlehijackRaceResultRankingList;
    }

    /// <summary>
    /// BringIntoView is asked for a row three further down than the wanted one, so that this one
    /// doesn't end up at the edge. The wait gives the list two frames first.
    /// </summary>
    private const int FRAMES_TO_LAY_OUT = 2,
        ROWS_BELOW_THE_MIDDLE = 3;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_period = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private Label m_obj_no_item = null!;

    [SceneData]
    private GameObject m_obj_header = null!;

    [SceneData]
    private ButtonEx m_button_ex_se_ok = null!;
    /// <summary>
    /// Kept after setArg because rows are filled again while scrolling, and OnFinished is needed on
    /// closing.
    /// </summary>
    private Arg m_arg = null!;

    private ReuseScrollList List => m_scroll_rect.GetComponent<ReuseScrollList>()!;

    public static UserCupUserListDialog? Instantiate(Arg arg)
    {
        UserCupUserListDialog? made = OwnDialog.Open<UserCupUserListDialog>(TEMPLATE_PATH);
        made?.setArg(arg);
        return made;
    }

    private void setArg(Arg arg)
    {
        m_arg = arg;
        m_text_title.Text = arg.Title;
        m_text_period.ShowText(arg.Period);
        m_obj_header.SetActive(!arg.IsHeaderHide);
        m_obj_no_item.ShowText(arg.UserNum < 1 ? arg.NoItemText : "");
        // Must be there before the rows are filled, since updateRacerPlate takes the old order
        // from it.
        if (arg.NewRank > 0)
            m_rank_change = new RankChange(arg.UserNum, arg.NewRank, arg.OldRank);
        // Set before ItemCount, so that the rows which the count brings up find their callback. A
        // reused row may still stand in the pose of its last motion, hence the reset to
        // Racer_Stay.
        List.OnUpdateItemAction = (index, item) =>
        {
            if (item.GetComponent<UserCupRacerPlate>() is not { } plate)
                return;
            plate.ChangeAnimation(UserCupRacerPlate.AnimState.Racer_Stay, 0);
            updateRacerPlate(index, plate);
        };
        List.ItemCount = arg.UserNum;
        m_button_ex_se_ok.IsInteractable = m_rank_change is null;
        KeyTouch.Set(m_button_ex_se_ok.GameObject, is_touched: true);
        if (m_rank_change is not null)
            StartRoutine(ShowRankChange());
        else if (arg.FirstSeen >= 0)
            MenuUtility.WaitCount(FRAMES_TO_LAY_OUT, () =>
            {
                // The dialog may be gone after the wait. The row is held within the list:
                // FirstSeen 10 of 12 racers asks for 11, not 13.
                if (this != null)
                    List.BringIntoView(Math.Min(arg.FirstSeen + ROWS_BELOW_THE_MIDDLE, arg.UserNum - 1));
            });
    }

    private void updateRacerPlate(int index, UserCupRacerPlate plate)
    {
        // Index is the row on screen, place the position in the new order. They differ while a
        // rank change still shows the old order.
        int place = m_rank_change?.GetNewRankIndexFromPlateIndex(index) ?? index;
        // Without data the row is left as it was.
        if (m_arg.ReturnRacerParameter?.Invoke(place, m_arg.TeamBattlehijackRaceResultRankingList is not null) is not { } setup)
            return;
        if (m_rank_change is { } change)
        {
            // Can switch the number off, but not on for a racer who came without one.
            setup.IsRankDisp &= change.RankDisp != RankDispType.Hide;
            // The rank is overwritten in a clone, as the caller's record must keep the new rank
            // for later. In the old order row 3 shows rank 4, whatever the data says.
            if (change.RankDisp == RankDispType.VisibleOld && setup.Data.DeepClone() is { } old)
            {
                old.rank = index + 1;
                setup.Data = old;
            }
        }
        // The row and not the place: getPlateOfRank and RefreshPlates find plates by it.
        setup.Base = new UserCupRacerPlate.BaseParams { ListIndex = index };
        if (m_arg.TeamBattlehijackRaceResultRankingList?.Find(line => line.profileId == setup.Data?.profileId) is { } team)
            setup.TeamData = new Team { emblem = team.emblem, shortName = team.shortName };
        plate.ChangeParameter(setup);
    }

    public void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        this.CloseDialog(m_animator, m_arg.OnFinished);
    }
}
