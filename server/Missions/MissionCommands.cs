/*
 * Turns what players do into mission progress and pays for it. Happened translates happenings into
 * counters of the Tally; the lists and the reward commands read the same Tally to tell which
 * missions are open, due or received. A reward goes through the private Receive, which marks the
 * mission, counts it for its campaign and books the items, so one reward can make another mission
 * due. Login sends what was left over from a past season, and Notices hands out the stored notices
 * once and deletes them. The rules come from the server and are shared, while progress belongs to
 * the request's player.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Server.Missions;

/// <summary>Missions: lists, rewards and the notices about those just achieved.</summary>
public sealed class MissionCommands : CommandGroup
{
    private MissionRules Rules => Server.Missions;

    /// <summary>
    /// The season check doesn't depend on newDay. It compares the season of the login before with
    /// the present one and stops if no new season has begun.
    /// </summary>
    public override void Login(Request request, bool newDay)
    {
        if (newDay)
            request.Service<Tally>().GiveNewTitles();
        Window before = request.Calendar.Window("season", request.Player.LoginBefore);
        if (before.Number >= request.Calendar.Window("season", request.Now).Number)
            return;
        // The old period is passed on because progress is kept by period, and the current one
        // would find the new season's counts. After a login in season 4 and the next in season 6,
        // only season 4 is looked through.
        foreach (MissionRule mission in Rules.Campaigns.Where(static campaign => campaign.IsOfSeason).SelectMany(Rules.Of))
            request.Service<Tally>().SendLeft(mission, before.Period);
    }

    /// <summary>
    /// Beginners' campaigns follow the steps of the Tally alone. Others have to be running, with
    /// their map open if they have one, and vanish once all their listed missions are received.
    /// </summary>
    [Command("mission/campaignList", Reads = true)]
    public ApiTavrinResponseMissionCampaignList Campaigns(Request request) =>
        new()
        {
            campaignList =
            [
                .. Rules
                    .Campaigns.Where(campaign =>
                        campaign.IsForBeginners
                            ? request.Service<Tally>().IsStepShown(campaign)
                            : campaign.IsRunning(request)
                                && IsMapOpen(request, campaign)
                                && Missions(request, campaign)
                                    .Exists(static mission => mission.status != Definitions.Mission.MISSION_STATUS_RECEIVED)
                    )
                    .Select(campaign => Record(request, campaign)),
            ],
        };

    /// <summary>Missions of a map come with it.</summary>
    private bool IsMapOpen(Request request, CampaignRule campaign) =>
        Server.World.All.FirstOrDefault(map => map.MissionCampaignId == campaign.Id) is not { } map
        || request.Service<WorldProgress>().IsOpen(map);

    [Command("mission/missionList", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseMissionMissionList List(Request request, ApiTavrinRequestMissionMissionList body)
    {
        CampaignRule? campaign = Rules.Campaigns.Find(campaign => campaign.Id == body.campaignId);
        // An unknown id gives null, which is not true, so it is refused with the same error as a
        // campaign that isn't running.
        request.Require(campaign?.IsRunning(request) == true, ErrorCode.GAME_MISSION_UNOPENED_CAMPAIGN);
        // Looking at the missions is what takes the "new" sign away. Asking IsNew first keeps the
        // counter to one use per period, and leaves campaigns that are never new without one.
        if (IsNew(request, campaign))
            request.Counters.Use(SeenOf(campaign), campaign.Period(request));
        return new ApiTavrinResponseMissionMissionList { missionList = Missions(request, campaign) };
    }

    [Command("mission/clearMission")]
    public ApiTavrinResponseMissionClearMission Receive(Request request, ApiTavrinRequestMissionClearMission body)
    {
        // Both ids have to match, so a mission can't be taken under another campaign's id.
        MissionRule? mission = Rules.Missions.Find(mission => mission.Id == body.missionId && mission.CampaignId == body.campaignId);
        request.Require(mission is not null, ErrorCode.GAME_MISSION_UNOPENED_CAMPAIGN);
        request.Require(request.Service<Tally>().IsDue(mission), ErrorCode.GAME_MISSION_NOT_ACHIEVEMENT_CONDITION);
        return new ApiTavrinResponseMissionClearMission { addItemList = Receive(request, mission) };
    }

    /// <summary>
    /// Takes all due rewards of one campaign, or of every campaign if campaignId is 0. The search
    /// starts over after each reward: if a mission asks for 2 on counter "mission.5", it comes due
    /// once two others of campaign 5 are taken, and the same call still pays it.
    /// </summary>
    [Command("mission/allClearMission")]
    public ApiTavrinResponseMissionAllClearMission ReceiveAll(Request request, ApiTavrinRequestMissionAllClearMission body)
    {
        Tally tally = request.Service<Tally>();
        ApiTavrinResponseMissionAllClearMission answer = new();
        // Taking some rewards can achieve a mission that counts them.
        while (
            Rules
                .Missions.Where(mission => body.campaignId == 0 || mission.CampaignId == body.campaignId)
                .FirstOrDefault(mission => tally.IsDue(mission) && !answer.receivedMissionIds.Contains(mission.Id))
                is { } mission
        )
        {
            // The ids already taken are left out of the search, so each round adds a new one and
            // the loop has to end.
            answer.receivedMissionIds.Add(mission.Id);
            answer.addItemList.AddRange(Receive(request, mission));
        }
        // Can only be judged after the loop; if it fails, nothing has been given.
        request.Require(answer.receivedMissionIds.Count > 0, ErrorCode.GAME_MISSION_NOT_ACHIEVEMENT_CONDITION);
        return answer;
    }

    [Command("mission/achievementNoticeList")]
    public ApiTavrinResponseMissionAchievementNoticeList Notices(Request request)
    {
        ApiTavrinResponseMissionAchievementNoticeList answer = new();
        // Copied into a list first, because the loop below deletes from the store and the steps
        // need all notices beforehand.
        List<NoticeDocument> notices = [.. request.Store.All<NoticeDocument>(request.UserId)];
        // Beginners' missions that will be told now. They are gathered before the loop so that a
        // daily mission is held back even if its notice comes earlier than that of the step. Ids
        // without a mission drop out.
        List<MissionRule> steps =
        [
            .. notices
                .Where(notice =>
                    Rules.Campaigns.Find(campaign => campaign.Id == notice.CampaignId) is { IsForBeginners: true } step
                    && request.Service<Tally>().IsStepShown(step)
                )
                .Select(notice => Rules.Missions.Find(mission => mission.Id == notice.MissionId))
                .OfType<MissionRule>(),
        ];
        // One notice can bring up to three toasts: for a mission, for a title and for a text.
        foreach (NoticeDocument notice in notices)
        {
            CampaignRule? campaign = Rules.Campaigns.Find(campaign => campaign.Id == notice.CampaignId);
            MissionRule? mission = Rules.Missions.Find(mission => mission.Id == notice.MissionId);
            // One deed is told once: rather as a first step than as a mission of the day.
            if (
                campaign is not null
                && mission is not null
                && (campaign.IsForBeginners ? steps.Contains(mission) : !steps.Exists(step => step.AsksForSameAs(mission)))
            )
            {
                answer.missionToastList.Add(
                    new MissionToast
                    {
                        campaignTextId = campaign.TextId,
                        missionNameTextId = mission.TextId,
                        toastType = campaign.IsForBeginners ? Definitions.Mission.TOAST_TYPE_BEGINNER : Definitions.Mission.TOAST_TYPE_NONE,
                    }
                );
            }
            // Titles use the same toast with other texts: name plates have their own heading, and
            // any other item is announced as a trophy. An id that matches no item adds nothing.
            if (Server.Masters.Rows<ItemMaster>().FirstOrDefault(item => item.itemId == notice.ItemId) is { } title)
                answer.missionToastList.Add(
                    new MissionToast
                    {
                        campaignTextId =
                            title.subCategory == Definitions.Item.SUB_CATEGORY_KEY_ITEM_MY_PLATE
                                ? "TEXT_ID_UI_NEW_NAME_PLATE"
                                : "TEXT_ID_UI_NEW_TROPHY",
                        missionNameTextId = title.name,
                        itemId = title.itemId,
                    }
                );
            if (notice.TextId is not null)
                answer.missionToastList.Add(
                    new MissionToast
                    {
                        campaignTextId = notice.Who ?? "",
                        missionNameTextId = notice.TextId,
                        toastType = MissionToast.News,
                    }
                );
            // Deleted even if no toast came of it; otherwise a mission held back for a step would
            // be told at the next call.
            request.Store.Delete(notice);
        }
        // Repair news isn't a stored notice, so it stands outside the loop and relies on its own
        // IsNew.
        if (request.Service<RepairNews>() is { IsNew: true } news)
            answer.missionToastList.Add(news.Tell());
        return answer;
    }

    [Command("mission/countUp/checkShop")]
    public ApiTavrinResponseMissionCountUpCheckShop ShopVisited(Request request)
    {
        // Doesn't count by itself: Happened knows this name and adds to "shop.visit".
        request.Happenings.Raise("shopVisited");
        return new ApiTavrinResponseMissionCountUpCheckShop();
    }

    [Command("mission/countUp/checkHintsTipsRaceOfficial")]
    public ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial HintsRead(Request request)
    {
        request.Happenings.Raise("hintsRead");
        return new ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial();
    }

    [Command("reminder/countUpReminder")]
    public ApiTavrinResponseReminderCountUpReminder ReminderShown(Request request, ApiTavrinRequestReminderCountUpReminder body)
    {
        // The id becomes part of a counter's name, so the range keeps a player to 100 such
        // counters, 0 to 99. A single call adds 99 at most and can't lower a count.
        request.Require(body.reminderRuleId is >= 0 and < 100 && body.addCount is >= 0 and < 100, ErrorCode.VALIDATION_ERROR);
        request.Counters.Use("reminder:" + body.reminderRuleId, Counters.Ever, body.addCount);
        return new ApiTavrinResponseReminderCountUpReminder();
    }

    /// <summary>
    /// Turns happenings into counters. A name with a point in it is a counter already: races know best what they are,
    /// and raise "race.win" or "world.stage.100103" themselves. A value in place of an amount counts by its best.
    /// </summary>
    public override void Happened(Request request, Happening happening)
    {
        Tally tally = request.Service<Tally>();
        // The name with a point is tested first, and names without a case change nothing. The
        // counter names written here have to agree with those that the mission rules ask for.
        switch (happening.Name)
        {
            case var name when name.Contains('.'):
                if (happening.Value != 0)
                    tally.Reach(name, happening.Value);
                else
                    tally.Add(name, happening.Amount);
                break;
            case "shopVisited":
                tally.Add("shop.visit");
                break;
            case "hintsRead":
                tally.Add("hints.official");
                break;
            case "drawn":
                tally.Add("draw.any", happening.Amount);
                break;
            case "opened":
                // A kit counts neither as an opened item nor as a kind of part, but its stars
                // still do, since that line stands outside the condition.
                if (ItemID.GetSubCategory((int)happening.Detail) != Definitions.Item.SUB_CATEGORY_UNOPENED_KIT) // it gives a machine
                {
                    // The kind is counted by the plain package of the contents, so the same part
                    // from two different packages is one kind. For this the package needs at least
                    // one row of contents.
                    tally.Add("item.open", happening.Amount);
                    tally.AddKind("part.kinds", PlainPackage((int)happening.Detail));
                }
                tally.Reach("part.stars", happening.Value);
                break;
            // With a value of 0 no case fits, and nothing is counted.
            case "customized" when happening.Value > 0:
                tally.Add("customize.done");
                tally.Add("upgrade.any");
                break;
            // An amount of 2 with a value of 5 adds 2 to "strengthen.level" and brings
            // "strengthen.to" to at least 5. "upgrade.any" is shared with customizing and
            // evolving, so any of the three serves a mission that asks for it.
            case "strengthened":
                tally.Add("strengthen.level", happening.Amount);
                tally.Reach("strengthen.to", happening.Value);
                tally.Add("upgrade.any");
                break;
            case "evolved":
                tally.Add("part.evolve");
                tally.Reach("part.stars", happening.Value);
                tally.Reach("machine.stars", MostStars());
                tally.Add("upgrade.any");
                break;
            case "awakened":
                tally.Add("awakening.done");
                break;
            case "tuned":
                if (happening.Value > 0) // parts that the machine didn't have
                    tally.Add("machine.change");
                // Stands outside the condition, as the stars are looked at even when the machine
                // got no new parts.
                tally.Reach("machine.stars", MostStars());
                break;
            case "transplanted":
                tally.Reach("machine.stars", MostStars());
                break;
            case "dressedUp":
                tally.Add("dressup.any");
                break;
            case "diagnosed":
                tally.Add("diagnose");
                break;
            case "courseSaved":
                // The detail goes along so that the tally can tell kinds apart, rather than merely
                // adding one per save.
                tally.AddKind("course.save", happening.Detail);
                break;
            case "levelUp":
                tally.Reach("user.level", happening.Value);
                break;
            case "login":
                tally.Add("login.days");
                break;
        }

        // One part may also come with a skill, in a package of its own.
        int PlainPackage(int package) =>
            ItemID.GetCategoryFirstID(Definitions.Item.CATEGORY_UNOPENED)
            + Server.Masters.All<ItemUnopenedContentsMaster>(package).First().contentsItemId % ItemID.CATEGORY_BASE;

        // Reads the machines as they are at this moment, so a change has to be made before its
        // happening is raised. Without machines the result is 0, where Max alone would throw.
        int MostStars()
        {
            Machines machines = request.Service<Machines>();
            return machines.All.Select(machines.Stars).DefaultIfEmpty().Max();
        }
    }

    /// <summary>Also those that are done, for the player sees how much of a campaign that is.</summary>
    private List<MissionList> Missions(Request request, CampaignRule campaign)
    {
        Tally tally = request.Service<Tally>();
        // Progress is looked up under this period. The count shown stops at the target: 8 of 5
        // appears as 5 of 5.
        string period = campaign.Period(request);
        return
        [
            .. Rules
                .Of(campaign)
                .Where(mission => Rules.IsOpen(tally, mission, period))
                .Select(mission => new MissionList
                {
                    missionId = mission.Id,
                    missionTextId = mission.TextId,
                    count = (uint)Math.Min(tally.Count(mission.Counter, period), mission.Target),
                    clearCount = (uint)mission.Target,
                    status = tally.StatusOf(mission),
                    challengeScene = mission.Scene,
                    rewardList = mission.Reward,
                    childMissionEnabled = mission.HasFollower ? 1 : 0,
                    isClearMissionCountUpTrigger = mission.CountsMissions,
                }),
        ];
    }

    private MissionCampaign Record(Request request, CampaignRule campaign)
    {
        // A campaign without a window shows 0 for start and end. Its last update is then at least
        // 1; with a window it is the later of the start and the last change, so 500 and 800 give
        // 800.
        Window? window = campaign.Window(request);
        Tally tally = request.Service<Tally>();
        string period = campaign.Period(request);
        // Chosen by the day, not by IsOpen as in Missions, so the total can differ from the number
        // of missions listed.
        List<MissionRule> all = [.. Rules.Of(campaign).Where(mission => Rules.IsOf(tally.Day, mission))];
        return new MissionCampaign
        {
            campaignId = campaign.Id,
            missionListType = campaign.ListType,
            isShowPeriod = campaign.ShowsPeriod,
            campaignTextId = campaign.TextId,
            bannerImage = campaign.Banner,
            startTime = (uint)(window?.Start ?? 0),
            endTime = (uint)(window?.End ?? 0),
            isNew = IsNew(request, campaign),
            isUnReceiveMissions = Rules.Of(campaign).Any(tally.IsDue),
            // A new period changes the list as well.
            achievedLastUpdateTime = (uint)Math.Max(tally.ChangedAt(campaign), window?.Start ?? 1),
            missionCount = all.Count,
            receivedCount = all.Count(mission => tally.IsReceived(mission, period)),
        };
    }

    /// <summary>Those that come for a time are new until the player has looked at their missions; each day's are no news.</summary>
    private static bool IsNew(Request request, CampaignRule campaign) =>
        campaign is { ShowsPeriod: true, IsDaily: false } && request.Counters.Used(SeenOf(campaign), campaign.Period(request)) == 0;

    /// <summary>
    /// List writes this counter and IsNew reads it, both under the campaign's period, so a new
    /// period makes the campaign new again.
    /// </summary>
    private static string SeenOf(CampaignRule campaign) => $"missionSeen:{campaign.Id}";

    /// <summary>
    /// Doesn't check whether the mission is due; both commands do so before they call it.
    /// </summary>
    private List<SimpleItem> Receive(Request request, MissionRule mission)
    {
        Tally tally = request.Service<Tally>();
        CampaignRule campaign = Rules.CampaignOf(mission);
        tally.Receive(mission, campaign.Period(request));
        // Moves the time that Record reports as the last update.
        tally.NoteChange(campaign);
        // Missions that count missions are left out, or taking one would push on the very counter
        // they wait for.
        if (!mission.CountsMissions)
            tally.Add($"mission.{campaign.Id}");
        // Booked at once and returned for the answer, unlike login gifts, which wait in the
        // present box.
        return request.Ledger.Give(mission.Reward);
    }
}
