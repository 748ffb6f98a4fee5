namespace Tavrin.Server.Races;

/// <summary>Points gained over several races, as one gain.</summary>
public static class PointGains
{
    /// <summary>No gain on a gauge without levels: one row, or the client's gauge has nothing to stand on.</summary>
    public static AddLevelUpPointInfo None => Single(0, 0);

    /// <summary>A gain that reaches no level.</summary>
    public static AddLevelUpPointInfo Single(long before, long points) =>
        new()
        {
            addPoint = points,
            oldLevel = 1,
            level = 1,
            oldTotalPoint = (int)before,
            totalPoint = before + points,
            levelUpList =
            [
                new LevelUpInfo
                {
                    level = 1,
                    nextPoint = -1,
                    nextTotalPoint = -1,
                },
            ],
        };

    /// <summary>Each gain begins on the level on which the one before it ended, so that level stands once.</summary>
    public static AddLevelUpPointInfo? Merge(IEnumerable<AddLevelUpPointInfo?> gains)
    {
        AddLevelUpPointInfo? sum = null;
        foreach (AddLevelUpPointInfo gain in gains.OfType<AddLevelUpPointInfo>())
        {
            sum = sum is null
                ? gain
                : new AddLevelUpPointInfo
                {
                    addPoint = sum.addPoint + gain.addPoint,
                    level = gain.level,
                    totalPoint = gain.totalPoint,
                    oldLevel = sum.oldLevel,
                    oldTotalPoint = sum.oldTotalPoint,
                    isExistNextLevel = gain.isExistNextLevel,
                    levelUpList = [.. sum.levelUpList.SkipLast(1), .. gain.levelUpList],
                };
        }
        return sum;
    }
}
