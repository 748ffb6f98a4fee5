/*
 * Pays the gifts of the login bonus campaigns into the present box, at most one per campaign and
 * game day. Start reads the campaigns once from the economy tables, and from then on they are
 * shared by all requests. What differs by player is kept in one LoginBonusDocument per campaign
 * type and in a daily counter, and StateOf and IsTaken read these afresh at each question. While
 * the daily gift is untaken, Badges puts a mark on the home button; the login command then goes
 * through all campaigns and makes the mark disappear. Login only prepares the comeback campaign.
 */
using Tavrin.Server.Races;

namespace Tavrin.Server.Missions;

/// <summary>How far a login bonus has come. Id is its type.</summary>
public sealed class LoginBonusDocument : Document
{
    /// <summary>
    /// Number of the gift given last, counted from 1; 0 before the first. Receive uses it less one
    /// as the index into the campaign's days.
    /// </summary>
    public int Count { get; set; }

    /// <summary>Game day on which it was last counted.</summary>
    public long Day { get; set; }
}

/// <summary>A gift for every day on which the player comes by. It waits in the present box.</summary>
public sealed class LoginBonusCommands : CommandGroup, IBadges
{
    private List<Campaign> m_campaigns = [];

    private sealed record Campaign(int Type, string Banner, int OrderId, List<LoginBonusReward> Days);

    /// <summary>
    /// In a row's days, element 0 is the login count and element 1 the items. Gifts are picked by
    /// their place in the list and not by loginCount, so the table has to hold the days in order.
    /// </summary>
    public override void Start() =>
        m_campaigns = [
            .. Server
                .Economy.Rows("loginBonus")
                .Select(row => new Campaign(
                    row.Int("campaignType"),
                    row.Text("bannerImage"),
                    row.Int("orderId"),
                    [
                        .. row["days"]
                            .EnumerateArray()
                            .Select(day => new LoginBonusReward { loginCount = day[0].GetInt32(), rewardList = Economy.ReadItems(day[1]) }),
                    ]
                )),
        ];

    /// <summary>
    /// Can be asked again on the same day: the gift is skipped then, but the campaign is still
    /// listed with its present count.
    /// </summary>
    [Command("loginBonus/login")]
    public ApiTavrinResponseLoginBonusLogin Receive(Request request)
    {
        ApiTavrinResponseLoginBonusLogin answer = new();
        foreach (Campaign campaign in m_campaigns)
        {
            LoginBonusDocument state = StateOf(request, campaign);
            if (!IsTaken(request, campaign) && IsOpen(request, campaign, state))
            {
                // The counter outlives the document, which Login may replace within the same day,
                // so both are written.
                request.Counters.Use(NameOf(campaign), request.Today);
                // Steps on and wraps round: with 7 days, 0 becomes 1, 6 becomes 7 and 7 becomes 1
                // again. Only the daily campaign gets to wrap, since IsOpen closes the others at
                // their last day. It needs at least one day to divide by.
                state.Count = state.Count % campaign.Days.Count + 1;
                state.Day = request.Day;
                request.Store.Save(state);
                request.Presents.Send(
                    "TEXT_ID_PRESENT_LOGIN_BONUS",
                    campaign.Days[state.Count - 1].rewardList,
                    titleOptions: [state.Count.ToString()]
                );
            }
            // Asked anew because the gift may just have been given. Campaigns that are closed and
            // gave nothing today stay out of the answer.
            if (IsTaken(request, campaign))
                answer.loginBonusList.Add(Record(request, campaign, state));
        }
        return answer;
    }

    /// <summary>The home screen opens the bonus while this mark is there.</summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        // The daily campaign stands for all here, as one call of Receive serves every campaign.
        if (m_campaigns.Exists(campaign => campaign.Type == Definitions.LoginBonus.LOGIN_BONUS_TYPE_DAILY && !IsTaken(request, campaign)))
        {
            yield return BadgeCommands.Mark(
                Definitions.Button.FOOTER_HOME,
                Definitions.Badge.RULE_RECEIVE_LOGIN_BONUS,
                Definitions.Badge.DAILY_BONUS_BIT_LOGIN
            );
        }
    }

    public override void Login(Request request, bool newDay)
    {
        // Holds only for the very login that counts as the comeback, so later logins leave the
        // progress alone.
        if (
            request.Player.CameBack == request.Now
            && m_campaigns.Find(campaign => campaign.Type == Definitions.LoginBonus.LOGIN_BONUS_TYPE_COMEBACK) is { } comeback
        )
        {
            // Takes the place of an earlier comeback's progress and starts at 0. IsOpen takes the
            // stored document as the sign that the campaign is on.
            request.Store.Save(new LoginBonusDocument { Owner = request.UserId, Id = comeback.Type });
        }
    }

    /// <summary>Today's gift was given. A day that comes twice brings no second one.</summary>
    private static bool IsTaken(Request request, Campaign campaign) =>
        StateOf(request, campaign).Day == request.Day || request.Counters.Used(NameOf(campaign), request.Today) > 0;

    /// <summary>Only the daily one begins anew. A fair's ends with it.</summary>
    private static bool GoesOnTomorrow(Request request, Campaign campaign, LoginBonusDocument state) =>
        campaign.Type == Definitions.LoginBonus.LOGIN_BONUS_TYPE_DAILY
        || state.Count < campaign.Days.Count
            && (campaign.Type != Definitions.LoginBonus.LOGIN_BONUS_TYPE_EVENT || Week(request.Day + 1) == Week(request.Day));

    private static string NameOf(Campaign campaign) => $"loginBonus:{campaign.Type}";

    /// <summary>
    /// A fair's progress from another week counts as none. The fresh document isn't stored until
    /// Receive saves it, so asking changes nothing.
    /// </summary>
    private static LoginBonusDocument StateOf(Request request, Campaign campaign) =>
        request.Store.Find<LoginBonusDocument>(request.UserId, campaign.Type) is { } state
        && !(campaign.Type == Definitions.LoginBonus.LOGIN_BONUS_TYPE_EVENT && Week(state.Day) != Week(request.Day))
            ? state
            : new LoginBonusDocument { Owner = request.UserId, Id = campaign.Type };

    /// <summary>
    /// Numbers weeks so that a new one begins on days 4, 11, 18 and so on: day 10 gives 13 / 7 = 1,
    /// day 11 gives 14 / 7 = 2.
    /// </summary>
    private static long Week(long day) => (day + 3) / 7;

    private static bool IsOpen(Request request, Campaign campaign, LoginBonusDocument state) =>
        campaign.Type switch
        {
            Definitions.LoginBonus.LOGIN_BONUS_TYPE_DAILY => true,
            Definitions.LoginBonus.LOGIN_BONUS_TYPE_BEGINNER => state.Count < campaign.Days.Count,
            // Made by coming back, gone with its last day.
            Definitions.LoginBonus.LOGIN_BONUS_TYPE_COMEBACK => state.Count < campaign.Days.Count
                && request.Store.Find<LoginBonusDocument>(request.UserId, campaign.Type) is not null,
            // With every fair from the beginning.
            Definitions.LoginBonus.LOGIN_BONUS_TYPE_EVENT => state.Count < campaign.Days.Count
                && request.Service<WorldProgress>().Open.Any(map => map.IsFair),
            _ => false,
        };

    private static LoginBonus Record(Request request, Campaign campaign, LoginBonusDocument state)
    {
        // Whoever wants all gifts of a fair has to know until when they come.
        Window? fair =
            campaign.Type == Definitions.LoginBonus.LOGIN_BONUS_TYPE_EVENT
                ? request.Service<WorldProgress>().Open.FirstOrDefault(static map => map.IsFair)?.OpenAt(request.Calendar, request.Now)
                : null;
        // Without an open fair the entry shows today's window, and periodDisplayFlag stays 0.
        Window shown = fair ?? request.Calendar.Window("day", request.Now);
        return new LoginBonus
        {
            campaignType = campaign.Type,
            bannerImage = campaign.Banner,
            nowCount = state.Count,
            orderId = campaign.OrderId,
            startTime = (uint)shown.Start,
            endTime = (uint)shown.End,
            periodDisplayFlag = fair is null ? 0 : 1,
            dateChangeTime = GoesOnTomorrow(request, campaign, state) ? "4:00" : "",
            loginBonusRewardList = campaign.Days,
        };
    }
}
