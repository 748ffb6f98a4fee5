using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A season's ranking by run-fast points: from the top, and around the player. Further pages come while scrolling.</summary>
[SceneBehaviour]
public sealed class MenuPvpRanking : Component
{
    private enum Direction { First, Above, Below }

    private const int PAGES = 3;

    /// <summary>One of the two lists, with what has been asked for.</summary>
    private sealed class Page(int type)
    {
        public int Type => type;
        public List<PvpRank>? Ranks;
        public int Above = 1, Below = 1;
        public float Position = 1;
    }

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private ReuseScrollList m_reuse_list = null!;
    [SceneData] private GameObject m_obj_no_data = null!;
    [SceneData] private TextTableText m_text_no_data = null!;
    [SceneData] private Label m_text_title = null!;
    [SceneData] private Label m_text_info = null!;
    [SceneData] private MenuPvpBattleRankingPlate m_obj_own_plate = null!;
    [SceneData] private UIImageContainer[] m_image_tab = [];

    private readonly Page[] m_pages = [new(1), new(2)];
    private readonly MenuWorldRakingInvite m_invite = new();
    private SceneObject m_scene_object = null!;
    private MenuPvpManager? m_manager;
    private ApiTavrinResponsePvpRankingList? m_result_response;
    private ApiTavrinResponsePvpRankingRewardList? m_rewards;
    private bool m_back_dialog, m_flag_request, m_flag_not_request;
    private int m_tab;

    private Page Shown => m_pages[m_tab];
    private int Season => m_back_dialog ? m_manager?.pvpInfoManager.responsePvpResult?.pvpSeasonId ?? 0 : 0;
    private string SeasonName => TextTable.GetText((m_back_dialog ? m_manager?.pvpInfoManager.responsePvpResult?.name : m_manager?.pvpCourseManager.raceDetailInfo?.seasonName ?? m_manager?.pvpInfoManager.responsePvpInfo?.name) ?? "");

    /// <param name="back_dialog">Of the season that has ended.</param>
    public static SceneRequest? ChangeScene(MenuPvpManager manager, bool back_dialog) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpRanking, manager, null, null, back_dialog);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuPvpManager;
        m_back_dialog = arg.ElementAtOrDefault(3) is true;
        if (m_manager is not null) m_manager.sceneObject = scene_obj;
        StartRoutine(Load());
    }

    private IEnumerator Load()
    {
        using var cover = new TouchCoverScope(SceneID.PvpRanking);
        m_obj_base.SetActive(false);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? footer = Footer.AddScene();
        bool? has_ranks = null;
        Request(m_pages[0], Direction.First, 0, is_known => has_ranks = is_known);
        while (has_ranks is null || footer is { isDone: false }) yield return null;
        if (has_ranks == false)
        {
            OnClickedButtonClose();
            yield break;
        }
        var keys = new MenuWorldRakingInvite.FooterKeys(Footer.TopModeButtonType.GrandPrix, OnClickedButtonClose, "TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE", OnClickedButtonReward, null);
        if (Footer.GetFacade() is { } shown) yield return MenuUtility.Until(done => m_invite.Initialize(m_scene_object, shown, keys, m_reuse_list, done));
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.PvpRanking;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        yield return null;
        m_reuse_list.OnUpdateItemAction = refreshLine;
        UpdateView();
    }

    private void Request(Page list, Direction direction, int page, Action<bool> on_finished)
    {
        if (m_flag_request || m_manager is null)
        {
            on_finished(false);
            return;
        }
        m_flag_request = m_flag_not_request = true;
        m_scene_object.Send<ApiTavrinResponsePvpRankingList>("pvp/rankingList",
            new ApiTavrinRequestPvpRankingList { searchList = [new RankingSearch { type = list.Type, direction = (int)direction, page = page }], pvpSeasonId = Season }, answer =>
            {
                m_flag_request = false;
                if (answer is not null)
                {
                    m_flag_not_request = false;
                    m_result_response = answer;
                    List<PvpRank> more = list.Type == 1 ? answer.topRankingList : answer.peripheralRankingList;
                    list.Ranks = direction == Direction.Above ? [.. more, .. list.Ranks ?? []] : [.. list.Ranks ?? [], .. more];
                    if (direction == Direction.Above) list.Above++;
                    if (direction == Direction.Below) list.Below++;
                }
                on_finished(answer is not null);
            });
    }

    /// <summary>The next page when the last row comes into reach, or around the player also the first.</summary>
    public void OnChangededScrollPosition()
    {
        if (m_flag_not_request || Shown.Ranks is not { Count: > 0 } ranks) return;
        float position = m_reuse_list.ScrollPos, row = 1f / ranks.Count;
        if (position < row && Shown.Below < PAGES) Request(Shown, Direction.Below, Shown.Below, Show);
        else if (m_tab == 1 && position > 1 - row && Shown.Above < PAGES && ranks[0].rank > 1)
        {
            int before = ranks.Count;
            Request(Shown, Direction.Above, Shown.Above, is_known =>
            {
                Show(is_known);
                if (is_known) MoveTo(position * before / Math.Max(1, Shown.Ranks!.Count)); // what was seen stays where it was
            });
        }

        void Show(bool is_known) { if (is_known && !IsDestroyed) UpdateView(); }
    }

    private void MoveTo(float position)
    {
        m_flag_not_request = true;
        MenuUtility.WaitCount(1, () =>
        {
            if (IsDestroyed) return;
            m_reuse_list.ScrollPos = position;
            MenuUtility.WaitCount(1, () => m_flag_not_request = false);
        });
    }

    public void OnClickedButtonTabGroup(int tab)
    {
        if (tab == m_tab) return;
        Shown.Position = m_reuse_list.ScrollPos;
        m_tab = tab;
        m_invite.EndInviteMode();
        if (Shown.Ranks is null) Request(Shown, Direction.First, 0, is_known => { if (is_known && !IsDestroyed) Finish(); });
        else Finish();
        SoundUtility.PlayMenuSE_GENERALPRESS();

        void Finish()
        {
            UpdateView();
            int own = m_tab == 1 ? Shown.Ranks!.FindIndex(IsOwn) : -1;
            MoveTo(own >= 0 ? 1 - (float)own / Shown.Ranks!.Count : Shown.Position);
        }
    }

    private static bool IsOwn(PvpRank rank) => rank.profileId == UserDataHolder.UserInfo.Body?.profileId;

    private void UpdateView()
    {
        if (m_result_response is not { } answer) return;
        for (int i = 0; i < m_image_tab.Length; i++) m_image_tab[i].Index = i == m_tab ? 0 : 1;
        m_text_title.Text = SeasonName;
        m_text_info.Text = $"{TextTable.GetText("TEXT_ID_PVP_HOLDING_PERIOD")}: {MenuUtility.GetTextPeriod(answer.firstAt, answer.lastAt, false)}";
        m_reuse_list.ItemCount = Shown.Ranks?.Count ?? 0;
        m_invite.SetUserProfileIdListFromPvpRankList(Shown.Ranks);
        m_obj_no_data.SetActive(answer.isAggregating || Shown.Ranks is not { Count: > 0 });
        m_text_no_data.text = answer.isAggregating ? "TEXT_ID_AGGREGATING" : "TEXT_ID_UI_NO_RANKING";
        m_obj_own_plate.GameObject.SetActive(answer.ownRanking is not null);
        if (answer.ownRanking is { } own) m_obj_own_plate.ChangeInfo(own, true, null);
    }

    private void refreshLine(int line, GameObject row)
    {
        if (Shown.Ranks?.ElementAtOrDefault(line) is not { } rank) return;
        Action? invite = m_invite.inviteModeFlg ? () => m_invite.ShowInviteFromMenuPvpBattleRankingPlate(rank, null) : null;
        row.GetComponentInChildren<MenuPvpBattleRankingPlate>()?.ChangeInfo(rank, IsOwn(rank), static profile => MenuProfileCard.OpenSceneAnotherProfile(null, profile), invite, !m_invite.IsInvitable(rank.profileId));
    }

    private void OnClickedButtonReward()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_rewards is not null) OpenRewards(m_rewards);
        else m_scene_object.Send<ApiTavrinResponsePvpRankingRewardList>("pvp/rankingRewardList", new ApiTavrinRequestPvpRankingRewardList { pvpSeasonId = Season }, answer =>
        {
            if ((m_rewards = answer) is not null) OpenRewards(m_rewards);
        });
    }

    private void OpenRewards(ApiTavrinResponsePvpRankingRewardList rewards)
    {
        if (MenuRaceSelectDialog.Instantiate(new MenuRaceSelectDialog.Arg(SeasonName, MenuUtility.GetTextPeriod(rewards.firstAt, rewards.lastAt), TextTable.GetText("TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE"), "")) is not { } dialog) return;
        foreach (RangeRewardItem range in rewards.rewardItemList) dialog.AddPartsObj(MenuWorldTimeAttackRankingRewardPlate.Instantiate(new MenuWorldTimeAttackRankingRewardPlate.Arg(range, 0, null))?.GameObject);
    }

    public void OnClickedButtonClose()
    {
        if (m_manager is null) return;
        if (m_back_dialog) MenuPvpSeason.ChangeScene(m_manager);
        else m_manager.EnterHub(keeps_context: false);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}
