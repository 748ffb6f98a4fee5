/*
 * Lists the rewards of a cup plan under headings in one scrolling content. Instantiate opens the
 * dialog and hands its Arg to setArg, which writes the title and period and then goes through the
 * ranking rewards, the point rewards and the owner's revenue in that order. For each group
 * setRewardPlate makes a heading and one UserCupRewardPlate per item.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>All that a plan pays: for places, for points, and to the owner.</summary>
public sealed class UserCupRewardListDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRewardListDialog";

    /// <param name="EntryNum">The host's share is paid this many times.</param>
    /// <param name="StartAt">0 for a plan, which has no dates.</param>
    public sealed record Arg(UserCupPlan Plan, int EntryNum, string Title, long StartAt = 0, long EndAt = 0);

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_title = null!,
        m_text_date = null!;

    [SceneData]
    private RectTransform m_content = null!;

    public static UserCupRewardListDialog? Instantiate(Arg arg)
    {
        // When no dialog could be opened, the filling is skipped and the caller gets null.
        UserCupRewardListDialog? made = OwnDialog.Open<UserCupRewardListDialog>(TEMPLATE_PATH);
        made?.setArg(arg);
        return made;
    }

    private void setArg(Arg arg)
    {
        m_text_title.Text = arg.Title;
        // Both ends must be set for a period to show; a single 0 leaves the text empty.
        m_text_date.ShowText(
            arg.StartAt != 0 && arg.EndAt != 0
                ? MenuUserCupManager.GetPeriodDateTimeText(arg.StartAt, arg.EndAt, MenuUserCupManager.DateTimeTextType.Long)
                : ""
        );
        foreach (UserCupReward reward in arg.Plan.rankingRewardList)
            setRewardPlate(reward.rewardList, MenuUserCupManager.GetRewardRangeText(reward));
        foreach (UserCupReward reward in arg.Plan.winningPointRewardList)
            setRewardPlate(
                reward.rewardList,
                reward.rangeStart < 1
                    ? "TEXT_ID_REWARD_PARTICIPATION_AWARD"
                    : TextTable.GetText("TEXT_ID_REWARD_NAME_POUNT", reward.rangeStart)
            );
        setRewardPlate(arg.Plan.revenueList, "TEXT_ID_ENTRY_HOME_OWNER_REWARD", arg.EntryNum);
    }

    /// <summary>
    /// A heading is made even when the list is empty. The title may be a TEXT_ID_ key or finished
    /// text. Without entry_num the plates show the plain quantity, as for places and points.
    /// </summary>
    private void setRewardPlate(List<SimpleItem> items, string title, int? entry_num = null)
    {
        TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, title, m_content));
        foreach (SimpleItem item in items)
            UserCupRewardPlate.Instantiate(new UserCupRewardPlate.Arg(item, entry_num, m_content));
    }

    public void OnClickedButtonExecute()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        this.CloseDialog(m_animator);
    }
}
