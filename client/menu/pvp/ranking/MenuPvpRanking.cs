/*
 * Shows a season's ranking in two tabs, with the player's own row kept apart from the list.
 * ChangeScene packs its arguments into an Opening; Gather unpacks it, builds the RankingPages and
 * registers the first load and the invite keys as needs, and Setup binds the list and draws.
 * RankingPages fetches through Request and redraws through UpdateView, which combines the last
 * answer with the rows loaded so far. Rows are filled one at a time by refreshLine.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorldRanking;

namespace Tavrin.Client.Menu;

/// <summary>A season's ranking by speed points: from the top, and around the player. Further pages come while scrolling.</summary>
[SceneBehaviour]
public sealed class MenuPvpRanking : MenuScreen
{
    [SceneData]
    private ReuseScrollList m_reuse_list = null!;

    [SceneData]
    private GameObject m_obj_no_data = null!;

    [SceneData]
    private TextTableText m_text_no_data = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_info = null!;

    [SceneData]
    private MenuPvpBattleRankingPlate m_obj_own_plate = null!;

    [SceneData]
    private UIImageContainer[] m_image_tab = [];

    private readonly MenuWorldRakingInvite m_invite = new();
    private RankingPages m_pages = null!;
    private MenuPvpManager? m_manager;
    /// <summary>
    /// The last answer that arrived. A failed request leaves it in place, so title, period and own
    /// row stay; while it is null, UpdateView draws nothing.
    /// </summary>
    private ApiTavrinResponsePvpRankingList? m_result_response;
    /// <summary>
    /// Kept once it has arrived, so that opening the rewards again needs no request.
    /// </summary>
    private ApiTavrinResponsePvpRankingRewardList? m_rewards;
    private bool m_back_dialog;
    private SceneID m_opened_from;

    /// <summary>
    /// 0 unless the screen was opened for the ended season and its result is at hand. Both requests
    /// send it as their season.
    /// </summary>
    private int Season => m_back_dialog ? m_manager?.pvpInfoManager.responsePvpResult?.pvpSeasonId ?? 0 : 0;
    /// <summary>
    /// The ended season is named by its result alone. Otherwise the chosen race's detail comes
    /// first and the general PvP info second, since the inner ?? belongs to that branch only.
    /// </summary>
    private string SeasonName =>
        TextTable.GetText(
            (
                m_back_dialog
                    ? m_manager?.pvpInfoManager.responsePvpResult?.name
                    : m_manager?.pvpCourseManager.raceDetailInfo?.seasonName ?? m_manager?.pvpInfoManager.responsePvpInfo?.name
            ) ?? ""
        );

    /// <summary>
    /// One typed parcel for Gather, which can tell it from other arguments and leaves the fields
    /// alone when it is absent.
    /// </summary>
    private sealed record Opening(MenuPvpManager Manager, bool IsOfEndedSeason, SceneID From);

    /// <param name="back_dialog">Of the season that has ended.</param>
    public static SceneRequest? ChangeScene(MenuPvpManager manager, bool back_dialog) =>
        SceneStock.GetActiveSceneObject() is { } scene
            ? scene.ChangeScene(SceneID.PvpRanking, new Opening(manager, back_dialog, scene.SceneID))
            : null;

    /// <summary>
    /// Without a manager the close does nothing, and false tells the caller that the way back was
    /// not taken.
    /// </summary>
    protected override bool TakeWayBack()
    {
        OnClickedButtonClose();
        return m_manager is not null;
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (arg.FirstOrDefault() is Opening opening)
        {
            (m_manager, m_back_dialog, m_opened_from) = opening;
            m_manager.sceneObject = m_scene_object;
        }
        // Must exist before the load below and before Setup, which reads its tab and rows. The
        // cast holds because Request makes the rows from PvP ranking lists only.
        m_pages = new RankingPages(this, m_reuse_list, Request, UpdateView, static row => IsOwn((PvpRank)row.Ranking));
        needs.Answer((Action<bool> done) => m_pages.Load(done));
        needs.Footer(static () => { }); // the key to invite decides what it holds
        var keys = new MenuWorldRakingInvite.FooterKeys(
            Footer.TopModeButtonType.GrandPrix,
            OnClickedButtonClose,
            "TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE",
            OnClickedButtonReward,
            OnPrevClickedChangeSceneButton: null
        );
        // The footer is looked up inside the callback and taken to be non-null, so it has to exist
        // by the time this step runs.
        needs.Then(() => needs.Answer((Action done) => m_invite.Initialize(m_scene_object, Footer.GetFacade()!, keys, m_reuse_list, done)));
    }

    protected override void Setup()
    {
        // Bound before UpdateView sets the item count, so that the list can already fill the rows
        // which that count brings up.
        m_reuse_list.OnUpdateItemAction = refreshLine;
        UpdateView();
    }

    private void Request(ScrollTabType tab, Direction direction, int page, Action<IEnumerable<Row>?> on_finished) =>
        m_scene_object.Send(
            Api.PvpRankingList,
            new()
            {
                searchList =
                [
                    new RankingSearch
                    {
                        // The type sent is one above the tab's own value: tab value 0 asks for
                        // type 1.
                        type = (int)tab + 1,
                        direction = (int)direction,
                        page = page,
                    },
                ],
                pvpSeasonId = Season,
            },
            answer =>
            {
                // A null answer keeps the former one but still reaches on_finished as null, so the
                // pages can tell failure from an empty list. From a good answer only the list of
                // the requested tab is handed on.
                m_result_response = answer ?? m_result_response;
                on_finished((tab == ScrollTabType.Top ? answer?.topRankingList : answer?.peripheralRankingList)?.Select(Row.Of));
            }
        );

    public void OnChangededScrollPosition() => m_pages.OnScrolled();

    public void OnClickedButtonTabGroup(int tab)
    {
        // A tap on the current tab is ignored once it has rows. While Rows is null it goes
        // through, so the tap can ask again.
        if (tab == (int)m_pages.Tab && m_pages.Rows is not null)
            return;
        // Ended before the tab changes, because refreshLine gives rows their invite key by this
        // mode.
        m_invite.EndInviteMode();
        m_pages.Choose((ScrollTabType)tab);
    }

    /// <summary>
    /// While there is no user data the right side is null, and no row counts as the player's own.
    /// </summary>
    private static bool IsOwn(PvpRank rank) => rank.profileId == UserDataHolder.UserInfo.Body?.profileId;

    private void UpdateView()
    {
        if (m_result_response is not { } answer)
            return;
        // Image 0 marks the chosen tab and image 1 the rest, so with the second of two tabs chosen
        // they get 1 and 0.
        for (int i = 0; i < m_image_tab.Length; i++)
            m_image_tab[i].Index = i == (int)m_pages.Tab ? 0 : 1;
        m_text_title.Text = SeasonName;
        m_text_info.Text = $"{TextTable.GetText("TEXT_ID_PVP_HOLDING_PERIOD")}: {MenuUtility.GetTextPeriod(answer.firstAt, answer.lastAt)}";
        m_reuse_list.ItemCount = m_pages.Rows?.Count ?? 0;
        m_invite.SetUserProfileIdListFromAttackRankList(m_pages.Rows?.GetProfileIdList() ?? []);
        // Aggregation outranks whatever text the pages offer. An empty text hides the notice
        // altogether.
        string instead = answer.isAggregating ? "TEXT_ID_AGGREGATING" : m_pages.TextInstead;
        m_text_no_data.text = instead;
        m_obj_no_data.SetActive(instead.Length > 0);
        m_obj_own_plate.GameObject.SetActive(answer.ownRanking is not null);
        if (answer.ownRanking is { } own)
            m_obj_own_plate.ChangeInfo(own, is_own: true);
    }

    private void refreshLine(int line, GameObject row)
    {
        // A line without a loaded ranking leaves the row as it is.
        if (m_pages.Rows?.ElementAtOrDefault(line)?.Ranking is not PvpRank rank)
            return;
        // Decided while the row is drawn, so a change of invite mode reaches a row only when it is
        // refreshed.
        Action? invite = m_invite.inviteModeFlg ? () => m_invite.ShowInviteFromMenuPvpBattleRankingPlate(rank, end: null) : null;
        row.GetComponentInChildren<MenuPvpBattleRankingPlate>()
            ?.ChangeInfo(rank, IsOwn(rank), onClickedRacerDetail, invite, !m_invite.IsInvitable(rank.profileId));
    }

    private void OnClickedButtonReward()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_rewards is not null)
            OpenRewards(m_rewards);
        else
            m_scene_object.Send(Api.PvpRankingRewardList, new() { pvpSeasonId = Season }, answer =>
            {
                // Stores and tests in one step: a failed answer opens nothing and leaves the field
                // null, so the next tap sends the request again.
                if ((m_rewards = answer) is not null)
                    OpenRewards(m_rewards);
            });
    }

    private void OpenRewards(ApiTavrinResponsePvpRankingRewardList rewards)
    {
        // Without a dialog there is nothing to hang the plates on, so the method gives up before
        // making them.
        if (
            MenuRaceSelectDialog.Instantiate(
                new MenuRaceSelectDialog.Arg(
                    SeasonName,
                    MenuUtility.GetTextPeriod(rewards.firstAt, rewards.lastAt),
                    TextTable.GetText("TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE"),
                    info: ""
                )
            )
            is not { } dialog
        )
            return;
        foreach (RangeRewardItem range in rewards.rewardItemList)
            dialog.AddPartsObj(
                MenuWorldTimeAttackRankingRewardPlate.Instantiate(new MenuWorldTimeAttackRankingRewardPlate.Arg(range, 0, null))?.GameObject
            );
    }

    /// <summary>What was chosen there stands, down to a lent body.</summary>
    public void OnClickedButtonClose()
    {
        if (m_manager is null)
            return;
        // The ended season's ranking leads to the season screen, wherever it was opened from.
        // Otherwise the scene remembered in the Opening gets the manager back as its argument.
        if (m_back_dialog)
            MenuPvpSeason.ChangeScene(m_manager);
        else
            m_scene_object.ChangeScene(m_opened_from, m_manager);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}
