namespace Tavrin.Server;

/// <summary>What each level takes and gives, and what it opens.</summary>
public sealed class Levels
{
    private readonly Level[] m_levels;
    private readonly (int FromLevel, int Slots)[] m_machine_slots;

    public Levels(Economy economy)
    {
        m_levels =
        [
            .. economy
                .Rows("player.levels")
                .Select(row => new Level(row.Int("level"), row.Int("totalPoint"), row.Int("nextPoint"), row.Items("rewardOnReachingNext"))),
        ];
        m_machine_slots = [.. economy.Rows("player.machineSlotMax").Select(row => (row.Int("fromLevel"), row.Int("slots")))];
    }

    /// <summary>A level begins at <paramref name="Start"/> points and lasts <paramref name="Length"/>; the last one has no end.</summary>
    public sealed record Level(int Number, int Start, int Length, List<SimpleItem> Reward);

    public Level Of(long points) => m_levels.Last(level => level.Start <= points);

    public bool IsLast(Level level) => level == m_levels[^1];

    public int MachineSlots(int level) => m_machine_slots.Last(row => row.FromLevel <= level).Slots;

    /// <summary>That opens another machine slot; 0 when all are open.</summary>
    public int NextMachineSlot(int level) => m_machine_slots.FirstOrDefault(row => row.FromLevel > level).FromLevel;

    /// <summary>The levels that a gain touches, from the old one to the one being filled now.</summary>
    public List<LevelUpInfo> Between(long before, long after) =>
        [
            .. m_levels
                .Where(level => level.Number >= Of(before).Number && level.Number <= Of(after).Number)
                .Select(level => new LevelUpInfo
                {
                    level = level.Number,
                    totalPoint = level.Start,
                    nextPoint = IsLast(level) ? -1 : level.Length,
                    nextTotalPoint = IsLast(level) ? -1 : level.Start + level.Length,
                    addItemList = IsLast(level) ? [] : level.Reward,
                    machineSlotCount = MachineSlots(level.Number + 1) - MachineSlots(level.Number),
                }),
        ];
}

/// <summary>Gives experience: levels rise, their rewards are paid, and a new level comes with a full bar of stamina.</summary>
public sealed class Experience(Request request)
{
    /// <param name="points">What was earned.</param>
    /// <param name="isSeen">Else the rewards of new levels wait as presents: they tell of the level.</param>
    public AddLevelUpPointInfo Add(long points, bool isSeen = true)
    {
        Levels levels = request.Server.Levels;
        PlayerDocument player = request.Player;
        long before = player.Exp;
        player.Exp += points;
        List<LevelUpInfo> touched = levels.Between(before, player.Exp);
        foreach (LevelUpInfo level in touched.SkipLast(1))
        {
            player.Level = level.level + 1;
            StaminaRules.Fill(player, request.Now);
            if (isSeen)
                request.Ledger.Give(level.addItemList);
            else
                request.Presents.Send("TEXT_ID_UI_REWARD_LEVEL", level.addItemList, titleOptions: [player.Level.ToString()]);
        }
        request.Store.Save(player);
        if (touched.Count > 1)
            request.Happenings.Raise("levelUp", touched.Count - 1, value: player.Level);
        return new AddLevelUpPointInfo
        {
            addPoint = points,
            oldLevel = touched[0].level,
            oldTotalPoint = (int)before,
            level = player.Level,
            totalPoint = player.Exp,
            isExistNextLevel = !levels.IsLast(levels.Of(player.Exp)),
            levelUpList = touched,
        };
    }
}
