/*
 * Offers draws, carries them out and keeps a log of them for each player. A paid draw is chosen,
 * checked against what the client showed, paid, counted, drawn, logged and given within one
 * request. The lesson's draw takes two: LessonDraw stores a result that waits and may be replaced,
 * and LessonDecide gives it and moves it into the log. What is still open to a player isn't stored
 * but follows from the counters through Left, on which steps, free draws, order and badges all
 * rest.
 */
using Tavrin.Server.Items;
using Tavrin.Server.Missions;
using Tavrin.Server.Races;
using Tavrin.Server.Web;

namespace Tavrin.Server.Shops;

/// <summary>A draw that was made. Its number seeds the result. Number 0 is the lesson's, not given yet.</summary>
public sealed class DrawDocument : Document
{
    public int CampaignId { get; set; }
    /// <summary>
    /// Stays an empty item for the lesson's draw, which costs nothing.
    /// </summary>
    public SimpleItem Paid { get; set; } = new();
    public List<SimpleItem> Result { get; set; } = [];
    public long At { get; set; }
}

/// <summary>The draws: campaigns, drawing and the log.</summary>
public sealed class DrawCommands : CommandGroup, IBadges
{
    private const int KeptInLog = 50;
    /// <summary>
    /// The campaign type that keeps the lesson apart: Offered hides it from the normal lists and
    /// shows nothing else to the lesson.
    /// </summary>
    private const int ForLesson = 99;
    private const int Lesson = Definitions.Tutorial.LOTTERY;

    private DrawRules Rules => Server.Draws;

    [Command("lottery/lotteryList", Reads = true)]
    public ApiTavrinResponseLotteryLotteryList List(Request request) =>
        new() { lotteryList = [.. Offered(request).Select(campaign => Record(request, campaign))] };

    [Command("lottery/lotteryInfo", Reads = true)]
    public ApiTavrinResponseLotteryLotteryInfo Info(Request request, ApiTavrinRequestLotteryLotteryInfo body) =>
        new()
        {
            lotteryData = Offered(request).FirstOrDefault(campaign => campaign.Id == body.campaignId) is { } campaign
                ? Record(request, campaign)
                : null,
        };

    /// <summary>The player agreed to a price and a limit. If either has changed, nothing is drawn.</summary>
    [Command("lottery/execute")]
    public ApiTavrinResponseLotteryExecute Draw(Request request, ApiTavrinRequestLotteryExecute body)
    {
        (DrawCampaign campaign, DrawOption option) = Choose(request, body.campaignId, body.campaignInfoId, lesson: false);
        // The limit sent has to equal what is left now: if the client showed 3 and another draw
        // has since made it 2, the request fails before anything is paid. Options without a limit
        // skip that comparison. IsOpen also refuses a step that isn't the current one.
        request.Require(
            body.consumeItemQuantity == option.Price.quantity
                && body.execLimitType == option.LimitType
                && (option.LimitType == 0 || body.execLimit == Left(request, campaign, option))
                && IsOpen(request, campaign, option),
            ErrorCode.GAME_LOTTERY_INVALID_REQUEST
        );
        request.Ledger.Pay([option.Price]);
        // Uses the same name and period that Left reads. This is what lowers the rest and moves a
        // campaign with steps on to its next one.
        if (option.LimitType != 0)
            request.Counters.Use(NameOf(option), campaign.Period(request));
        // Taken before drawing, because the number goes into the chance and is also the id under
        // which the draw is logged.
        long number = request.Store.NextId<DrawDocument>(request.UserId);
        List<SimpleItem> result = Rules.Draw(request, campaign, option, request.Chance("draw", campaign.Id, number));
        Log(request, number, campaign.Id, option.Price, result);
        List<NewItem> items = Give(request, result);
        // The bonus goes to the presents, while the drawn items are given directly; the answer
        // lists the two apart.
        request.Presents.Send("TEXT_ID_PRESENT_DRAW_BONUS", option.Bonus);
        request.Happenings.Raise("drawn", result.Count, campaign.Id);
        return new ApiTavrinResponseLotteryExecute { addItemList = items, bonusItemList = option.Bonus };
    }

    /// <summary>
    /// Leaves out number 0, the lesson's result that is still waiting, and turns the store's order
    /// round. A campaign that has since left the rules keeps its entry, with type 0.
    /// </summary>
    [Command("lottery/logList", Reads = true)]
    public ApiTavrinResponseLotteryLogList Log(Request request) =>
        new()
        {
            logLimit = KeptInLog,
            logList =
            [
                .. request
                    .Store.All<DrawDocument>(request.UserId)
                    .Where(draw => draw.Id > 0)
                    .Reverse()
                    .Select(draw => new LotteryLog
                    {
                        campaignName = $"TEXT_ID_GASHA_NAME_{draw.CampaignId}",
                        lotteryType = Rules.Campaigns.Find(campaign => campaign.Id == draw.CampaignId)?.Type ?? 0,
                        consumeItem = draw.Paid,
                        resultItemList = draw.Result,
                        execTime = (uint)draw.At,
                    }),
            ],
        };

    [Command("tutorial/lotteryList", Reads = true)]
    public ApiTavrinResponseTutorialLotteryList LessonList(Request request) =>
        new()
        {
            lotteryList = [.. Rules.Campaigns.Where(campaign => campaign.Type == ForLesson).Select(campaign => Record(request, campaign))],
        };

    /// <summary>The lesson lets the player draw until the result pleases: never twice the same part in a row.</summary>
    [Command("tutorial/lotteryExecute")]
    public ApiTavrinResponseTutorialLotteryExecute LessonDraw(Request request, ApiTavrinRequestTutorialLotteryExecute body)
    {
        (DrawCampaign campaign, DrawOption option) = Choose(request, body.campaignId, body.campaignInfoId, lesson: true);
        // The first item of the result still waiting, or 0 before the first try, when nothing is
        // left out.
        int refused = request.Store.Find<DrawDocument>(request.UserId)?.Result[0].itemId ?? 0;
        // Works on a copy, because the campaign in the rules is shared by all players and must
        // keep its full list.
        campaign = campaign with { Only = [.. campaign.Only.Where(part => part != refused)] };
        // Numbers the tries, so that each has a chance of its own instead of repeating the last
        // result.
        long number = request.Counters.Use("lessonDraw", Counters.Ever);
        List<SimpleItem> result = Rules.Draw(request, campaign, option, request.Chance("lessonDraw", number));
        // Saved without a number, it takes the place of the result before it. Nothing is given
        // yet, so refused results cost the player nothing and leave no trace in the log.
        request.Store.Save(
            new DrawDocument
            {
                Owner = request.UserId,
                CampaignId = campaign.Id,
                Result = result,
                At = request.Now,
            }
        );
        return new ApiTavrinResponseTutorialLotteryExecute
        {
            addItemList =
            [
                .. result.Select(item => new NewItem
                {
                    itemId = item.itemId,
                    rarity = item.rarity,
                    quantity = item.quantity,
                    newFlag = 1,
                }),
            ],
        };
    }

    /// <summary>
    /// Gives the waiting result and closes the lesson's draw for good: the counter lessonDrawKept
    /// makes Choose refuse further tries. A second call finds no waiting draw, so it gives nothing
    /// and still answers normally.
    /// </summary>
    [Command("tutorial/lotteryDecision")]
    public ApiTavrinResponseTutorialLotteryDecision LessonDecide(Request request, ApiTavrinRequestTutorialLotteryDecision body)
    {
        if (request.Store.Find<DrawDocument>(request.UserId) is { } draw)
        {
            Give(request, draw.Result);
            request.Store.Delete(draw);
            // The draw gets a real number only now, which puts it into the log beside the paid
            // ones.
            Log(request, request.Store.NextId<DrawDocument>(request.UserId), draw.CampaignId, draw.Paid, draw.Result);
            request.Counters.Use("lessonDrawKept", Counters.Ever);
            request.Happenings.Raise("lessonDrawKept");
            request.Happenings.Raise("drawn", draw.Result.Count, draw.CampaignId);
        }
        return new ApiTavrinResponseTutorialLotteryDecision();
    }

    /// <summary>
    /// Up to two marks on the same button: one for a free draw that waits, one for a campaign whose
    /// steps opened today. The second ends one second before the day does.
    /// </summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        if (Offered(request).Any(campaign => HasFreeDraw(request, campaign)))
            yield return BadgeCommands.Mark(Definitions.Button.FOOTER_LOTTERY, Definitions.Badge.RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC);
        Window today = request.Calendar.Window("day", request.Now);
        if (Offered(request).Any(campaign => campaign.HasSteps && HasOpened(request, campaign, today)))
            yield return BadgeCommands.Balloon(
                Definitions.Button.FOOTER_LOTTERY,
                Definitions.Badge.RULE_LOTTERY_OPENED_CATEGORY_EVENT,
                "TEXT_ID_GASHA_BALLOON_OPENED",
                priority: 2,
                until: today.End - 1
            );
    }

    /// <summary>Its steps can be drawn again since this morning, and none was. Who has begun today knows no others.</summary>
    private static bool HasOpened(Request request, DrawCampaign campaign, Window today) =>
        campaign.Shown(request.Calendar, request.Now).Start == today.Start
        && request.Player.Since < today.Start
        && Left(request, campaign, campaign.Options[0]) > 0;

    /// <summary>The footer's mark calls for it, so it stands in front of all others as long as it waits.</summary>
    private static bool HasFreeDraw(Request request, DrawCampaign campaign) =>
        campaign.Options.Exists(option => option.Price.quantity == 0 && Left(request, campaign, option) > 0);

    private static void Log(Request request, long number, int campaignId, SimpleItem paid, List<SimpleItem> result)
    {
        request.Store.Save(
            new DrawDocument
            {
                Owner = request.UserId,
                Id = number,
                CampaignId = campaignId,
                Paid = paid,
                Result = result,
                At = request.Now,
            }
        );
        // Removes the one draw that falls out of the log: saving number 51 deletes number 1. One
        // per call is enough as long as numbers follow each other without gaps.
        if (request.Store.Find<DrawDocument>(request.UserId, number - KeptInLog) is { } old)
            request.Store.Delete(old);
    }

    /// <summary>
    /// Reads as (Type == ForLesson) == lesson: without the flag the lesson's campaigns drop out,
    /// with it only they remain. Either way the campaign has to be meant for this player.
    /// </summary>
    private IEnumerable<DrawCampaign> Offered(Request request, bool lesson = false) =>
        Rules.Campaigns.Where(campaign => campaign.Type == ForLesson == lesson && campaign.IsFor(request));

    /// <summary>
    /// Ids come from the client, so they are looked up only among what this player is offered; an
    /// unknown one ends in the same error as a closed lesson. The lesson is open once the player's
    /// lessons contain it and until a result was kept. After the check neither part of the pair is
    /// null.
    /// </summary>
    private (DrawCampaign, DrawOption) Choose(Request request, int campaignId, int optionId, bool lesson)
    {
        DrawCampaign? campaign = Offered(request, lesson).FirstOrDefault(campaign => campaign.Id == campaignId);
        DrawOption? option = campaign?.Options.Find(option => option.Id == optionId);
        bool open = !lesson || request.Player.Lessons.Contains(Lesson) && request.Counters.Used("lessonDrawKept", Counters.Ever) == 0;
        request.Require(campaign is not null && option is not null && open, ErrorCode.GAME_LOTTERY_INVALID_REQUEST);
        return (campaign, option);
    }

    /// <summary>New is what the player doesn't have, neither wrapped nor opened. Of two alike in one draw the first is.</summary>
    private static List<NewItem> Give(Request request, List<SimpleItem> result)
    {
        // Has to be read before Give, or every item would already be owned and none would be new.
        // Add then returns true only for the first of its kind: two of an unowned part get the
        // flags 1 and 0.
        HashSet<int> known = request.Service<Wrapping>().Owned(result.Select(item => item.itemId));
        request.Ledger.Give(result);
        return
        [
            .. result.Select(item => new NewItem
            {
                itemId = item.itemId,
                rarity = item.rarity,
                quantity = item.quantity,
                newFlag = known.Add(item.itemId) ? 1 : 0,
            }),
        ];
    }

    /// <summary>
    /// Describes a campaign as this player sees it now. Spent is asked before free, so a used-up
    /// newcomers' draw goes last. Newcomers also get an end of their own, counted from the player
    /// instead of the campaign's window.
    /// </summary>
    private Lottery Record(Request request, DrawCampaign campaign)
    {
        Window open = campaign.Shown(request.Calendar, request.Now);
        int clearedMap = request.Service<WorldProgress>().HighestClearedMap;
        return new Lottery
        {
            orderId =
                IsSpent(request, campaign) ? int.MaxValue
                : HasFreeDraw(request, campaign) ? 0
                : campaign.OrderId,
            campaignId = campaign.Id,
            lotteryType = campaign.Type,
            lotteryStrength = campaign.Strength,
            stepType = campaign.HasSteps ? 1 : 0,
            currentStepCount = campaign.HasSteps ? Step(request, campaign) : 0,
            startTime = (uint)open.Start,
            endTime = (uint)(campaign.IsForNewcomers ? DrawCampaign.NewcomerUntil(request.Player) : open.End),
            userFlag = campaign.IsForNewcomers ? Definitions.UserFlag.USER_CREATED_WITHIN_3 : 0,
            contentsDir = DrawOdds.PageFor(clearedMap),
            periodDisplayFlag = campaign.HasSteps ? 1 : 0,
            image = $"Gasha_{campaign.Id}",
            logoImageId = $"Gasha_Logo_{campaign.Id}",
            characterImageId = $"Gasha_Character_{campaign.Id}",
            pickupItemList =
            [
                .. Rules
                    .Featured(campaign, open, clearedMap)
                    .Select(id => new PickupItem
                    {
                        itemId = id,
                        rarity = DrawRules.FeaturedStars,
                        pickupDisplayFlag = true,
                    }),
            ],
            execList = [.. campaign.Options.Select(option => Record(request, campaign, option))],
        };
    }

    /// <summary>
    /// execLimit is what is left and originalExecLimit the full number: after one of three draws
    /// they are 2 and 3. Without a limit type execLimit is 0, which doesn't mean used up; isDisable
    /// tells that.
    /// </summary>
    private static LotteryExecData Record(Request request, DrawCampaign campaign, DrawOption option) =>
        new()
        {
            campaignInfoId = option.Id,
            execCount = option.Count,
            execLimit = (int)Left(request, campaign, option),
            originalExecLimit = option.Limit,
            execLimitType = option.LimitType,
            beforeDiscount = option.BeforeDiscount,
            popType = option.PopType,
            popTextId = option.PopTextId,
            consumeItem = option.Price,
            buttonImage = option.Image,
            isDisable = !IsOpen(request, campaign, option),
            bonusItemList = option.Bonus,
            stepNumber = option.Step,
        };

    /// <summary>
    /// The limit type has to be asked first, because Left is 0 for an option without a limit and
    /// would close it. With steps, having draws left isn't enough: step 3 stays closed while step 2
    /// is the current one.
    /// </summary>
    private static bool IsOpen(Request request, DrawCampaign campaign, DrawOption option) =>
        option.LimitType == 0 || Left(request, campaign, option) > 0 && (!campaign.HasSteps || option.Step == Step(request, campaign));

    /// <summary>
    /// 0 means either used up or without a limit, so callers that must tell them apart check
    /// LimitType themselves. A free option without a limit never counts as a free draw for the same
    /// reason.
    /// </summary>
    private static long Left(Request request, DrawCampaign campaign, DrawOption option) =>
        option.LimitType == 0 ? 0 : request.Counters.Left(NameOf(option), option.Limit, campaign.Period(request));

    /// <summary>The newcomers' draw, once it was drawn: it then stands behind all others.</summary>
    private static bool IsSpent(Request request, DrawCampaign campaign) =>
        campaign.IsForNewcomers && campaign.Options.TrueForAll(option => Left(request, campaign, option) < 1);

    /// <summary>The first step that wasn't drawn in this period; the last one when all were.</summary>
    private static int Step(Request request, DrawCampaign campaign) =>
        (campaign.Options.Find(option => Left(request, campaign, option) > 0) ?? campaign.Options[^1]).Step;

    /// <summary>
    /// The counter's name holds the option alone, not the campaign, so option ids have to be unique
    /// across campaigns, or two of them would share one count in the same period. Changing the
    /// format would make used draws count as unused.
    /// </summary>
    private static string NameOf(DrawOption option) => "draw:" + option.Id;
}
