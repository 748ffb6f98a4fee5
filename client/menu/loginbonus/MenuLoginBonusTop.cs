/*
 * Shows the login bonuses as plates for each day. Gather reads the Opening and asks for the
 * bonuses only if the login bit is set in the first option value; Setup then draws them through
 * ShowBonus or, with none, ends the screen. UpdateView redraws everything for one campaign, and
 * its SetupTab has to come before ShowDays, which reads the page chosen there. Campaigns, Shown
 * and Others are worked out anew from the manager's list and m_select_index at each read. Both
 * Finish and destruction go through TellFinished, which hands control back to the opener.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.LoginBonus;
using Bonus = Tavrin.Protocol.Records.LoginBonus;

namespace Tavrin.Client.Menu;

/// <summary>What the player gets for coming by, in pages of seven days. With several campaigns one is open, and the others stand below it
/// with what they give today.</summary>
[SceneBehaviour]
public sealed class MenuLoginBonusTop : MenuScreen
{
    private sealed record Opening
    {
        public Action? OnFinished { get; init; }

        /// <summary>Of the home's mark: its first value tells whether there is a gift.</summary>
        public List<long> Option { get; init; } = [];
    }

    public const int PeriodDays = 7;

    /// <summary>The row of each day of a page.</summary>
    private static readonly int[] PlateParentObj = [0, 0, 0, 0, 1, 1, 1];

    [SceneData]
    private Image m_image_title = null!;

    [SceneData]
    private Image m_image_bg = null!;

    /// <summary>By the kind of campaign.</summary>
    [SceneData]
    private Sprite[] m_sprite_bg = [];

    /// <summary>What the last day gives.</summary>
    [SceneData]
    private IconParts[] m_icon = [];

    [SceneData]
    private Label m_text_event_info = null!;

    [SceneData]
    private RectTransform m_obj_tab = null!;

    [SceneData]
    private RectTransform[] m_parent_obj_list = [];

    [SceneData]
    private Label m_text_next_item = null!;

    [SceneData]
    private GameObject m_obj_gain_text = null!;

    /// <summary>A row for each campaign that isn't open.</summary>
    [SceneData]
    private GameObject[] m_obj_other = [];

    [SceneData]
    private Image[] m_image_other = [];

    [SceneData]
    private IconParts[] m_icon_other = [];

    [SceneData]
    private GameObject m_obj_button = null!;
    private MenuLoginBonusManager m_manager = null!;
    private Action? m_on_finished;
    /// <summary>
    /// m_select_index is a place in the sorted Campaigns, not in the server's list; m_select_tab is
    /// the page of the open campaign, counted from 0.
    /// </summary>
    private int m_select_index,
        m_select_tab;

    public static SceneRequest? OpenScene(Action? on_finished, List<long>? option) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.LoginBonusTop, new Opening { OnFinished = on_finished, Option = option ?? [] });

    protected override bool HasBackGround => false;
    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_on_finished = opening.OnFinished;
        m_manager = new MenuLoginBonusManager { SceneObject = m_scene_object };
        m_scene_object.IsFrontOf = SceneID.Footer;
        // Without the bit nothing is asked, the list stays null and Setup finishes at once. The
        // result of the request is ignored here, since Setup judges by the list alone.
        if ((opening.Option.FirstOrDefault() & Protocol.Definitions.Badge.DAILY_BONUS_BIT_LOGIN) != 0)
            needs.Answer((Action done) => m_manager.RequestLoginBonus(_ => done()));
    }

    protected override void Setup()
    {
        if (m_manager.LoginBonusList is { Count: > 0 })
            ShowBonus();
        else
            Finish();
    }

    private void Finish()
    {
        TellFinished();
        m_scene_object.CloseBehindPicture();
    }

    /// <summary>Once, however the screen ends: the home goes on with what comes next.</summary>
    private void TellFinished()
    {
        // The field is emptied before the call, so that a callback which closes or destroys this
        // screen doesn't get called a second time from OnDestroyed.
        Action? on_finished = m_on_finished;
        m_on_finished = null;
        on_finished.SafeInvoke();
    }

    private void ShowBonus()
    {
        if (Shown is { } bonus)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Home_Dairy_Login);
            UpdateView(bonus);
        }
        m_obj_base.SetActive(true);
        if (!MenuTutorialManager.CheckBeginner() && MenuWorldManager.GetNextStage().name is { Length: > 0 } stage)
            m_obj_base
                .GetComponentInChildren<ListKeeper>(includeInactive: true)
                ?.Say(
                    UserDataHolder.UserInfo.Body?.nextNormalStageChallenge is { } stars
                        ? TextTable.GetText(TextTable.NextOf("TEXT_ID_UI_KEEPER_LOGIN_STARS"), stage, stars.all)
                        : TextTable.GetText(TextTable.NextOf("TEXT_ID_UI_KEEPER_LOGIN_STAGE"), stage)
                );
        m_animator.OrNull()?.Play(StateIn, 0);
    }

    /// <summary>
    /// The sort is stable: campaigns with the same orderId keep the server's order, so an index
    /// means the same campaign at each read as long as the list isn't replaced.
    /// </summary>
    private List<Bonus> Campaigns => [.. (m_manager.LoginBonusList ?? []).OrderBy(static bonus => bonus.orderId)];

    private Bonus? Shown => Campaigns.ElementAtOrDefault(m_select_index);

    private List<Bonus> Others => [.. Campaigns.Where((_, i) => i != m_select_index)];

    private void ShowOthers()
    {
        List<Bonus> others = Others;
        for (int row = 0; row < m_obj_other.Length; row++)
        {
            // Rows beyond the number of other campaigns get null and are hidden; campaigns beyond
            // the number of rows aren't shown.
            Bonus? other = others.ElementAtOrDefault(row);
            m_obj_other[row].SetActive(other is not null);
            if (other is null)
                continue;
            MenuUtility.LoadLogInCreativeSprite(m_image_other[row], other.bannerImage ?? "");
            // nowCount counts from 1, so today's gift is at nowCount - 1. A count of 0 gives index
            // -1, for which ElementAtOrDefault returns null, and the icon is hidden.
            SimpleItem? today = other.loginBonusRewardList?.ElementAtOrDefault(other.nowCount - 1)?.rewardList?.FirstOrDefault();
            m_icon_other[row].GameObject.SetActive(today is not null);
            if (today is not null)
                UserCupRewardIcon.Draw(m_icon_other[row], today, today.quantity);
        }
    }

    public void OnClickedOther(int row)
    {
        if (Others.ElementAtOrDefault(row) is not { } other)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The row counts only campaigns that aren't open, so it has to be turned into a place
        // among all. With three campaigns and index 1 open, row 0 is campaign 0 and row 1 is
        // campaign 2. UpdateView comes after, for ShowOthers reads the new index.
        m_select_index = Campaigns.IndexOf(other);
        UpdateView(other);
    }

    private void UpdateView(Bonus bonus)
    {
        // Kinds count from 1 and sprites from 0: campaignType 1 takes the first. A kind without a
        // sprite hides the background.
        Sprite? background = m_sprite_bg.ElementAtOrDefault(bonus.campaignType - 1);
        m_image_bg.GameObject.SetActive(background is not null);
        if (background is not null)
            m_image_bg.Sprite = background;
        m_text_event_info.ShowText(bonus.periodDisplayFlag != 0 ? MenuUtility.GetTextPeriod(bonus.startTime, bonus.endTime) : "");

        // Rounds up to whole pages: 7 days give 13 / 7 = 1, 8 days give 14 / 7 = 2. No days still
        // count as one page.
        int days = bonus.loginBonusRewardList?.Count ?? 0,
            pages = Math.Max(1, (days + PeriodDays - 1) / PeriodDays);
        SetupTab(bonus, pages);
        ShowOthers();
        bool has_room = Others.Count < m_obj_other.Length;
        // The last day's gifts are shown only while a row for other campaigns is free, there is
        // more than one page and the last day is still ahead. More than one page means at least 8
        // days, so the list is there and has a last entry.
        List<SimpleItem> last = has_room && pages > 1 && bonus.nowCount < days ? bonus.loginBonusRewardList![^1].rewardList ?? [] : [];
        m_obj_gain_text.SetActive(last.Count > 0);
        for (int i = 0; i < m_icon.Length; i++)
        {
            m_icon[i].GameObject.SetActive(i < last.Count);
            if (i < last.Count)
                UserCupRewardIcon.Draw(m_icon[i], last[i], last[i].quantity);
        }
        MenuUtility.LoadLogInCreativeSprite(m_image_title, bonus.bannerImage ?? "");
        m_text_next_item.ShowText(
            GoesOn(bonus)
                ? TextTable.GetText("TEXT_ID_LOGIN_BONUS_NEXT", bonus.dateChangeTime)
                : TextTable.GetText("TEXT_ID_LOGIN_BONUS_LAST")
        );
        m_obj_button.SetActive(true);
        ShowDays(bonus);
    }

    private void SetupTab(Bonus bonus, int pages)
    {
        m_obj_tab.GameObject.SetActive(pages > 1);
        // Opens the page that holds today: nowCount 7 gives 6 / 7 = 0, nowCount 8 gives 7 / 7 = 1.
        // The clamp keeps a count past the end on the last page, such as 15 with only 14 days.
        m_select_tab = pages > 1 ? Math.Clamp((bonus.nowCount - 1) / PeriodDays, 0, pages - 1) : 0;
        // The old tabs go before the early return, so a campaign with one page doesn't keep those
        // of the campaign shown before.
        m_obj_tab.GameObject.RemoveChildren();
        if (pages < 2)
            return;
        var arg = new SideSelect.Arg(
            title: "",
            m_select_tab,
            [.. Enumerable.Range(0, pages).Select(static page => "TEXT_ID_LOGIN_BONUS_TAB_DAILY_" + page)],
            new_list: null,
            flag_auto_change_index: true,
            m_obj_tab
        );
        // The listener holds on to the bonus it was made for; as UpdateView builds the tabs anew
        // for each campaign, a change of page draws the days of the one that is open.
        arg.OnChanged.AddListener(page =>
        {
            m_select_tab = page;
            ShowDays(bonus);
        });
        SideSelect.Instantiate(arg);
    }

    /// <summary>
    /// A missing dateChangeTime marks the last day: no plate is marked as next and the text says
    /// so.
    /// </summary>
    private static bool GoesOn(Bonus bonus) => !string.IsNullOrEmpty(bonus.dateChangeTime);

    /// <summary>
    /// day_index counts from 0, nowCount from 1. With nowCount 3, index 2 is Get, 0 and 1 are
    /// Acquired, 3 is Next if the bonus goes on, and later ones are Normal. Get has to be tested
    /// first, because today's index also lies below nowCount.
    /// </summary>
    private static MenuLoginBonusPlate.StateType StateOf(int day_index, Bonus bonus) =>
        day_index == bonus.nowCount - 1 ? MenuLoginBonusPlate.StateType.Get
        : day_index < bonus.nowCount ? MenuLoginBonusPlate.StateType.Acquired
        : day_index == bonus.nowCount && GoesOn(bonus) ? MenuLoginBonusPlate.StateType.Next
        : MenuLoginBonusPlate.StateType.Normal;

    private void ShowDays(Bonus bonus)
    {
        // Copied to an array first, since taking a plate from its parent changes the children
        // being walked. Plates are detached before they are destroyed, so the rows are empty when
        // the new ones come in.
        foreach (Transform old in m_parent_obj_list.SelectMany(static row => row.Children).ToArray())
        {
            old.SetParent(null, keepWorldPlacement: false);
            Destroy(old.GameObject);
        }
        for (int slot = 0; slot < PeriodDays; slot++)
        {
            if (m_parent_obj_list.ElementAtOrDefault(PlateParentObj[slot]) is not { } row)
                continue;
            // Slot 2 on page 1 is index 9, shown as day 10. Slots past the last day still get a
            // plate, with no items.
            int day = slot + PeriodDays * m_select_tab;
            MenuLoginBonusPlate.Instantiate(
                new MenuLoginBonusPlate.Arg(
                    bonus.loginBonusRewardList?.ElementAtOrDefault(day)?.rewardList,
                    day + 1,
                    StateOf(day, bonus),
                    MenuLoginBonusPlate.PlateType.Normal,
                    row
                )
            );
        }
    }

    public void OnClickedButtonClosed()
    {
        if (m_manager.LoginBonusList is not null)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        SelectDialog? review = null;
        // A campaign without a reward list has a null count, and a comparison with null is false,
        // so it doesn't lead to the review.
        if (
            Campaigns.Exists(static bonus =>
                bonus.campaignType == LOGIN_BONUS_TYPE_COMEBACK && bonus.nowCount >= bonus.loginBonusRewardList?.Count
            ) && MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.RACE_OFFICIAL_FIRST_WIN)
        )
            review = ReviewWindow.OpenReviewWindowIfNeeds(() =>
            {
                // Without a window review stays null and the branch below finishes; with one,
                // finishing waits for this callback.
                if (review is not null)
                    Finish();
            });
        if (review is null)
            Finish();
    }

    protected override void OnDestroyed() => TellFinished();
}
