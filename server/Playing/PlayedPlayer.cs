/*
 * Simulates a player's progress over many days and reports how far he got. PlayAsync cuts each day
 * into sittings; SitAsync logs in, collects rewards, improves parts, visits the cups that are open
 * and then races until time or stamina runs out. RaceAsync takes its target from m_open, which
 * LookAsync fills when it is empty and which a win empties again, so the choice follows what the
 * server has unlocked. Losses are counted per stage and level and steer Choose towards other
 * races. StandingAsync sums up races, news and possessions for the chosen days.
 */
using Tavrin.Server.Races;

namespace Tavrin.Server.Playing;

/// <summary>One player through all his days: takes what is given, races on, and listens to the advice.</summary>
internal sealed class PlayedPlayer(PlayedAccount account, PlayerKind kind)
{
    private const int FirstKit = 20101200,
        WorldRace = 4;

    /// <summary>How late he sets off, in milliseconds.</summary>
    public const int Reaction = 250;

    /// <summary>
    /// Rebuilds is the number of losses in a row that brings an auto build. After each multiple of
    /// Patience losses he leaves a race for as many others as Elsewhere says.
    /// </summary>
    private const int SecondsOfMenus = 45,
        Rebuilds = 2,
        Patience = 6,
        Elsewhere = 4;
    /// <summary>
    /// Savings is what draws must leave of the coins. From ManyParts parts on, twins are sold down
    /// to KeptTwins of a kind, and parts from rarity RareFrom up are spared.
    /// </summary>
    private const int Savings = 9000,
        ManyParts = 400,
        KeptTwins = 4,
        RareFrom = 4;

    /// <summary>
    /// Both count by Key, thus per stage and level. The first adds up over all days for the
    /// standing; the second forgets a target once it is won and guides Choose and the auto build.
    /// </summary>
    private readonly Dictionary<string, int> m_lost = [],
        m_lost_in_arow = [];
    /// <summary>
    /// Kept between races to save asking for every map again. Empty means that LookAsync must run
    /// before the next choice.
    /// </summary>
    private readonly List<(string Race, int Level)> m_open = [];

    /// <summary>Errands that are done for today.</summary>
    private readonly HashSet<string> m_done = [];
    /// <summary>
    /// As of the last look; sent along with each entry.
    /// </summary>
    private List<RaceWorldBuff> m_buffs = [];
    private readonly List<PlayedRace> m_races = [];
    private readonly PlayedGarage m_garage = new(account, kind);
    private readonly PlayedCups m_cups = new(account, kind);

    /// <summary>The day on which something was there for the first time.</summary>
    private readonly Dictionary<string, int> m_news = [];
    /// <summary>
    /// Races chosen in a row away from the target he keeps losing.
    /// </summary>
    private int m_day,
        m_elsewhere;

    /// <summary>Home tells how many stars the story's next stage still needs.</summary>
    private bool m_needs_stars;

    /// <summary>Plays up to the last of some days and tells how things stand after each of them.</summary>
    public async Task<List<Standing>> PlayAsync(params int[] days)
    {
        List<Standing> standings = [];
        // Days are counted from this moment, so day 1 starts at once and day 3 starts 48 hours
        // later.
        DateTimeOffset first = account.Clock.GetUtcNow();
        await account.AskAsync<ApiTavrinResponseTutorialMachineSelect>(
            "tutorial/machineSelect",
            new ApiTavrinRequestTutorialMachineSelect { selectId = 1 }
        );
        await OpenAsync(FirstKit, 1, 1);
        // The last number sets the length, so the days must be given in ascending order and at
        // least one is needed: 1, 7, 30 plays thirty days and returns three standings.
        for (int day = 1; day <= days[^1]; day++)
        {
            m_day = day;
            int sittings = day == 1 ? 1 : kind.Sittings;
            for (int sitting = 0; sitting < sittings; sitting++)
            {
                // Sittings start four hours apart. One that overran into the next start delays it,
                // as the clock doesn't go back.
                account.Clock.WaitUntil(first.AddDays(day - 1).AddHours(sitting * 4));
                // Time and duels are shared out among the sittings: 60 minutes in three sittings
                // give 1200 seconds each. Duels are divided as whole numbers, so five in two
                // sittings make two each and one is dropped.
                await SitAsync(60.0 * (day == 1 ? kind.FirstMinutes : kind.Minutes) / sittings, kind.Duels / sittings);
            }
            if (days.Contains(day))
                standings.Add(await StandingAsync(day));
        }
        return standings;
    }

    private async Task SitAsync(double seconds, int duels)
    {
        // Fixed before anything else is done, so collecting, cups and duels use up racing time as
        // well.
        DateTimeOffset end = account.Clock.GetUtcNow().AddSeconds(seconds);
        await account.LoginAsync();
        // Both are emptied at each sitting, since time may have opened stages and renewed daily
        // limits. A stage whose limit still holds is simply refused once more and noted again.
        m_open.Clear();
        m_done.Clear();
        await account.AskAsync<ApiTavrinResponseLoginBonusLogin>("loginBonus/login");
        await CollectAsync();
        if (kind.Works)
            await m_garage.WorkAsync();
        // Asked at each sitting, because the story's progress decides whether the buttons of cup
        // and duels are open yet.
        int cleared = (await account.AskAsync<ApiTavrinResponseUserInfo>("user/info")).clearNormalWorldMapId;
        if (account.IsOpen(Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP, cleared))
            m_races.AddRange(await m_cups.EnterSeasonAsync(m_day));
        if (account.IsOpen(Definitions.Button.FOOTER_GREAT_PRIZE_PVP, cleared))
            m_races.AddRange(await m_cups.DuelAsync(m_day, duels));
        int races = 0;
        // Time is tested only between races, so one begun just before the end is still finished. A
        // false answer ends the sitting early.
        while (account.Clock.GetUtcNow() < end && await RaceAsync())
        {
            // Rewards of the last ten rounds may bring better parts for the next ones. Talks and
            // stages at their daily limit count as rounds too.
            if (++races % 10 == 0)
                await CollectAsync();
        }
        // Collected once more before the news are noted, so that what the last races brought
        // counts for today.
        await CollectAsync();
        await NoteNewsAsync();
    }

    /// <summary>Parts, titles, plates, paint and maps. Talks and stages are noted when he has been through them.</summary>
    private async Task NoteNewsAsync()
    {
        foreach (Item item in await ItemsAsync())
        {
            // Parts are told by their instance id. Of the things without one, only key items,
            // sprays and stickers are news; coins and material are passed over. TryAdd keeps the
            // first day on which something was seen.
            if (
                item.instanceItemId != 0
                || ItemID.GetCategory(item.itemId) == Definitions.Item.CATEGORY_KEY_ITEM
                || ItemID.GetSubCategory(item.itemId)
                    is Definitions.Item.SUB_CATEGORY_ITEM_SPRAY
                        or Definitions.Item.SUB_CATEGORY_ITEM_STICKER
            )
                m_news.TryAdd($"item {item.itemId}", m_day);
        }
        foreach (RaceWorldMap map in (await WorldAsync()).worldMapList)
            m_news.TryAdd($"map {map.raceWorldMapId}", m_day);
    }

    /// <summary>Rewards, draws, missing parts from the shop, and everything unwrapped.</summary>
    private async Task CollectAsync()
    {
        await account.AskAsync<ApiTavrinResponseMissionAllClearMission>(
            "mission/allClearMission",
            new ApiTavrinRequestMissionAllClearMission()
        );
        await account.AskAsync<ApiTavrinResponsePresentReceivedAll>("present/receivedAll", new ApiTavrinRequestPresentReceivedAll());
        // Read after missions and presents, so what they put into the store isn't bought again as
        // missing.
        List<Item> items = await ItemsAsync();
        HashSet<int> kinds = [.. items.Select(item => item.itemId)];
        List<ShopCategoryData> shelves = (await account.AskAsync<ApiTavrinResponseShopLineup>("shop/lineup")).shopLineup;
        await BuyAsync(shelves, IsMissing);
        if (kind.Works)
            await BuyAsync(shelves, IsMaterial);
        if (kind.Draws)
            await DrawAsync();
        // Judged by the list from before the shopping, so parts that are unwrapped below are first
        // considered at the next collecting.
        if (items.Count(item => item.instanceItemId != 0) >= ManyParts)
            await SellTwinsAsync(items);
        // The items are asked for again, because purchases and draws may have added packages since
        // the first list.
        foreach (Item package in (await ItemsAsync()).Where(item => IsPackage(item.itemId)))
            await OpenAsync(package.itemId, package.rarity, package.quantity);
        account.Clock.Wait(60);

        // Only goods with a single package count. Taking one CATEGORY_BASE off a package's id
        // lowers its category by one and keeps the remaining digits; that is the id under which
        // the content is looked for among the items held.
        bool IsMissing(ShopContents goods) =>
            goods.itemList is [{ } only] && IsPackage(only.itemId) && !kinds.Contains(only.itemId - ItemID.CATEGORY_BASE);
    }

    /// <summary>
    /// Buys one of each wanted offer. A refusal isn't looked at, so an offer he can't pay for is
    /// passed over and the next is tried.
    /// </summary>
    private async Task BuyAsync(List<ShopCategoryData> shelves, Func<ShopContents, bool> wanted)
    {
        foreach (ShopCategoryData shelf in shelves)
        {
            foreach (ShopContents goods in shelf.shopContentsList.Where(wanted))
            {
                await account.AskAsync<ApiTavrinResponseShopBuyContents>(
                    "shop/buyContents",
                    new ApiTavrinRequestShopBuyContents
                    {
                        templateContentsId = goods.templateContentsId,
                        category = shelf.category,
                        quantity = 1,
                    }
                );
            }
        }
    }

    /// <summary>What fills slots, raises levels and makes parts evolve.</summary>
    private static bool IsMaterial(ShopContents goods) =>
        goods.consumeItem?.itemId == Definitions.Item.MONEY_COIN
        && goods.itemList is [{ } only]
        && ItemID.GetSubCategory(only.itemId)
            is Definitions.Item.SUB_CATEGORY_EVOLUTION_WILDCARD
                or Definitions.Item.SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_KIT
                or Definitions.Item.SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_STRENGTHEN;

    /// <summary>Says yes when the game offers to recycle plain parts that he has several times over.</summary>
    private Task SellTwinsAsync(List<Item> items) =>
        account.AskAsync<ApiTavrinResponseItemSellInstanceItem>(
            "item/sellInstanceItem",
            new ApiTavrinRequestItemSellInstanceItem
            {
                sellInstanceItemList =
                [
                    .. items
                        .Where(item => item.instanceItemId != 0)
                        .GroupBy(item => item.itemId)
                        .SelectMany(twins => twins.OrderByDescending(IsKept).Skip(KeptTwins))
                        .Where(item => !IsKept(item))
                        .Select(item => new SimpleInstanceItem { instanceItemId = item.instanceItemId }),
                ],
            }
        );

    /// <summary>
    /// SellTwinsAsync puts such parts first among their twins, so they fill the places of those
    /// that stay. Of six twins with one kept part, that one and three plain ones stay and two are
    /// sold. With five kept parts all five stay, as the second filter spares those beyond the
    /// fourth place.
    /// </summary>
    private static bool IsKept(Item part) =>
        part.status != 0 || part.rarity >= RareFrom || part.evolutionLevel > 0 || part.customizeList.Count > 0;

    private Task OpenAsync(int package, int rarity, int quantity) =>
        account.AskAsync<ApiTavrinResponseItemConsume>(
            "item/consume",
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new()
                    {
                        itemId = package,
                        rarity = rarity,
                        consumeQuantity = quantity,
                    },
                ],
            }
        );

    /// <summary>
    /// Kits are left out, so they are neither bought as missing parts nor opened while collecting.
    /// </summary>
    private static bool IsPackage(int itemId) =>
        itemId / ItemID.CATEGORY_BASE == Definitions.Item.CATEGORY_UNOPENED
        && ItemID.GetSubCategory(itemId) != Definitions.Item.SUB_CATEGORY_UNOPENED_KIT;

    private async Task<List<Item>> ItemsAsync() =>
        (await account.AskAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList())).itemList;

    private async Task DrawAsync()
    {
        // Ids that differ only in their last two digits count as the same money. Quantities are
        // added as long, so a sum beyond the range of int doesn't overflow.
        long coins = (await ItemsAsync())
            .Where(item => item.itemId / 100 == Definitions.Item.MONEY_COIN / 100)
            .Sum(item => (long)item.quantity);
        foreach (Lottery draw in (await account.AskAsync<ApiTavrinResponseLotteryLotteryList>("lottery/lotteryList")).lotteryList)
        {
            // Options with the most draws at once come first, so that they get the coins before
            // the single ones.
            foreach (LotteryExecData option in draw.execList.OrderByDescending(option => option.execCount))
            {
                if (option.consumeItem is not { } price)
                    continue;
                // Coins are for parts of one's choice first; what is left over goes into draws.
                bool costsCoins = price.itemId == Definitions.Item.MONEY_COIN && price.quantity > 0;
                // Counted down only where a limit applies: with 3 the loop runs three times and
                // sends 3, 2 and 1. Type 0 has no limit and goes on until the savings are reached
                // or the server refuses.
                int limit = option.execLimit;
                while (option.execLimitType == 0 || limit-- > 0)
                {
                    // The price is taken off before the draw is asked for. With 10000 coins and a
                    // price of 500, two draws leave 9000; the third would leave 8500 and isn't
                    // made.
                    if (costsCoins && (coins -= price.quantity) < Savings)
                        break;
                    await account.AskAsync<ApiTavrinResponseLotteryExecute>(
                        "lottery/execute",
                        new ApiTavrinRequestLotteryExecute
                        {
                            campaignId = draw.campaignId,
                            campaignInfoId = option.campaignInfoId,
                            execLimitType = option.execLimitType,
                            execLimit = limit + 1,
                            consumeItemQuantity = price.quantity,
                        }
                    );
                    // For draws that cost no coins and have no limit this is the only way out of
                    // the loop.
                    if (account.Refusal != 0)
                        break;
                }
            }
        }
    }

    /// <summary>What can be raced and wasn't won yet. Only a win changes it.</summary>
    private async Task LookAsync()
    {
        ApiTavrinResponseRaceWorldMapList world = await WorldAsync();
        m_buffs = [.. world.worldBuffEventList.SelectMany(found => found.worldBuffList)];
        // A next stage challenge in the answer means that stars are still missing, and Choose then
        // puts the story first.
        m_needs_stars = (await account.AskAsync<ApiTavrinResponseUserInfo>("user/info")).nextNormalStageChallenge is not null;
        // Adds to the list without emptying it, so it must be empty when this is called, as
        // RaceAsync sees to. A stage is taken when it is unlocked, its current level isn't cleared
        // and it hasn't reached its limit in this sitting.
        m_open.AddRange(
            (
                await StagesAsync(
                    world,
                    Definitions.World.WORLD_TYPE_NORMAL,
                    Definitions.World.WORLD_TYPE_EVENT,
                    Definitions.World.WORLD_TYPE_RESTRICTED
                )
            )
                .Where(stage =>
                    stage.unlockStatus == 1 && !stage.clearLevelList.Contains(stage.level) && !m_done.Contains(stage.raceUniqueId)
                )
                .Select(stage => (stage.raceUniqueId, stage.level))
        );
    }

    private Task<ApiTavrinResponseRaceWorldMapList> WorldAsync() =>
        account.AskAsync<ApiTavrinResponseRaceWorldMapList>("race/world/mapList");

    /// <summary>All stages of the open maps of some types, the story's first.</summary>
    private async Task<List<RaceWorldStage>> StagesAsync(ApiTavrinResponseRaceWorldMapList world, params int[] types)
    {
        List<RaceWorldStage> stages = [];
        // Sorted by the number of the type, so the order of the stages follows that of their maps.
        // Each map costs one command.
        foreach (RaceWorldMap map in world.worldMapList.Where(map => types.Contains(map.worldType)).OrderBy(map => map.worldType))
        {
            stages.AddRange(
                (
                    await account.AskAsync<ApiTavrinResponseRaceWorldStageList>(
                        "race/world/stageList",
                        new ApiTavrinRequestRaceWorldStageList { raceWorldMapId = map.raceWorldMapId }
                    )
                ).worldStageList
            );
        }
        return stages;
    }

    /// <summary>The next stage, or a level of one that is easier when it was lost too often. False when stamina is out.</summary>
    private async Task<bool> RaceAsync()
    {
        if (m_open.Count == 0)
            await LookAsync();
        List<(string Race, int Level)> open = m_open;
        // Still empty after a fresh look: nothing is left to race, and the sitting's racing ends.
        if (open.Count == 0)
            return false;
        (string race, int level) = Choose(open);

        RaceEntry? entry = (
            await account.AskAsync<ApiTavrinResponseRaceEntryRace>(
                "race/entryRace",
                new ApiTavrinRequestRaceEntryRace
                {
                    raceUniqueId = race,
                    raceCategory = WorldRace,
                    machineId = (await m_garage.MachineAsync()).machineId,
                    level = level,
                    worldBuffList = m_buffs,
                }
            )
        ).raceEntry;
        // Open stages include talks, which the list doesn't tell apart from races; this refusal
        // does. The clock stands still here, so a talk that is refused as well must return false,
        // or the same stage would be chosen without end.
        if (account.Refusal == ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE)
        {
            // Nothing to race: two people talk.
            m_open.Clear();
            await account.AskAsync<ApiTavrinResponseRaceWorldConverse>(
                "race/world/converse",
                new ApiTavrinRequestRaceWorldConverse { raceUniqueId = race }
            );
            m_news.TryAdd($"talk {race}", m_day);
            return account.Refusal == 0;
        }
        // Noted before the list is emptied, so the next look leaves the stage out at all levels.
        // Without the note it would be chosen again at once, and as no time passes the loop would
        // not end.
        if (account.Refusal == ErrorCode.GAME_RACE_WORLD_DAILY_PLAY_COUNT_LIMIT)
        {
            m_done.Add(race);
            m_open.Clear();
            return true;
        }
        // Any other refusal, as when stamina is out, ends the racing of this sitting.
        if (account.Refusal != 0 || entry is null)
            return false;
        await account.AskAsync<ApiTavrinResponseRaceStart>(
            "race/start",
            new ApiTavrinRequestRaceStart
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = WorldRace,
                score = Reaction,
            }
        );
        ApiTavrinResponseRaceResultInfo result = await ResultAsync(entry);
        // The length of the race comes from the result, so the clock can only move after it is
        // read.
        account.Clock.Wait(SecondsOfMenus + PlayedRace.SecondsOf(result.raceResultInfoList));
        bool hasWon = result.myPosition == 1;
        int stage = WorldRaces.StageOf(race);
        m_races.Add(
            PlayedRace.Of(
                m_day,
                PlayedRace.KindOf(stage),
                account.World.Stage(stage)!.raceCourseId,
                result.myPosition,
                result.raceResultInfoList
            ) with
            {
                Stage = stage,
                Level = level,
            }
        );
        string key = Key((race, level));
        if (hasWon)
        {
            // A win may unlock stages or raise the level, so the list is fetched anew before the
            // next race. After a loss it stays valid and is kept.
            m_open.Clear();
            m_lost_in_arow.Remove(key);
            m_news.TryAdd($"stage {race}", m_day);
        }
        else
        {
            m_lost[key] = m_lost.GetValueOrDefault(key) + 1;
            m_lost_in_arow[key] = m_lost_in_arow.GetValueOrDefault(key) + 1;
            // Advice is followed after each loss, within the changes that this kind of player
            // makes.
            await m_garage.ListenAsync(result.raceResultAdviceHintsTipsUrlList, async () =>
                (await ResultAsync(entry)).raceResultAdviceHintsTipsUrlList
            );
            // Tests for equality, so a losing streak brings just one auto build, at the second
            // loss. It comes after the advice and replaces those parts; advice from later losses
            // then goes on top of it.
            if (kind.Changes > 0 && m_lost_in_arow[key] == Rebuilds)
                await m_garage.BuildAsync(race);
        }
        // Comes last, after the result has been read for the final time in search of advice.
        await account.AskAsync<ApiTavrinResponseRaceConfirmed>(
            "race/confirmed",
            new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = [entry] }
        );
        return true;
    }

    /// <summary>Whoever has lost several times in a row races some others first. New stages come before higher levels, and the stars that
    /// open the story's next stage before everything.</summary>
    private (string Race, int Level) Choose(List<(string Race, int Level)> open)
    {
        (string, int) next = open.OrderBy(target => m_needs_stars && IsStory(target.Race) ? 0 : 1).ThenBy(target => target.Level).First();
        // Six losses in a row send him elsewhere for four races. The fifth call finds m_elsewhere
        // at 4, sets it back and returns to the target. If he loses there again the count is 7,
        // and he stays with it until 12. The test for 0 is needed because 0 also divides evenly by
        // Patience.
        int lost = m_lost_in_arow.GetValueOrDefault(Key(next));
        if (lost == 0 || lost % Patience != 0 || m_elsewhere == Elsewhere || open.Count == 1)
        {
            m_elsewhere = 0;
            return next;
        }
        m_elsewhere++;
        // Fewest losses in a row come first, then the lowest level; the stars play no part here.
        // Another target exists, since a list of one was handled above.
        return open.Where(target => target != next)
            .OrderBy(target => m_lost_in_arow.GetValueOrDefault(Key(target)))
            .ThenBy(target => target.Level)
            .First();
    }

    private static bool IsStory(string race) => PlayedRace.KindOf(WorldRaces.StageOf(race)) == "story";

    /// <summary>
    /// Cuts the first six characters off the race's id, which must be at least that long. The keys
    /// also appear as text in the standing's list of lost races.
    /// </summary>
    private static string Key((string Race, int Level) target) => $"{target.Race[6..]} level {target.Level}";

    private Task<ApiTavrinResponseRaceResultInfo> ResultAsync(RaceEntry entry) =>
        account.AskAsync<ApiTavrinResponseRaceResultInfo>(
            "race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = WorldRace }
        );

    private async Task<Standing> StandingAsync(int day)
    {
        ApiTavrinResponseUserInfo user = await account.AskAsync<ApiTavrinResponseUserInfo>("user/info");
        List<Item> items = await ItemsAsync();
        // Holds the number of cleared levels for each story stage: 3, 0 and 1 give two stages won
        // and four levels in all.
        List<int> won =
        [
            .. (await StagesAsync(await WorldAsync(), Definitions.World.WORLD_TYPE_NORMAL)).Select(stage => stage.clearLevelList.Count),
        ];
        List<Item> parts = [.. items.Where(item => item.instanceItemId != 0)];
        // The three targets lost most often since the first day, whether or not they have been won
        // by now.
        IEnumerable<string> worst = m_lost.OrderByDescending(lost => lost.Value).Take(3).Select(lost => $"{lost.Key}: {lost.Value}");
        // The races are copied into a list of their own, as m_races goes on growing after this
        // day.
        return new Standing(
            day,
            user.level,
            won.Count(levels => levels > 0),
            won.Sum(),
            user.clearNormalWorldMapId,
            await m_garage.ValuesAsync(items),
            parts.Select(part => part.itemId).Distinct().Count(),
            Held(Definitions.Item.MONEY_COIN),
            Held(Definitions.Item.MONEY_STAR_COIN),
            user.stamina!.currentStamina,
            parts.Count,
            [.. m_races],
            m_news,
            string.Join(", ", worst)
        );

        // Groups ids by all but their last two digits, as DrawAsync does for coins.
        long Held(int item) => items.Where(held => held.itemId / 100 == item / 100).Sum(held => (long)held.quantity);
    }
}
