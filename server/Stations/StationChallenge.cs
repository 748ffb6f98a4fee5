/*
 * Gives each player a few stations a day, counts the finishes and the win there, and works out the
 * rewards for them. The document of a day holds the grade, the resets and the results but not the
 * stations: StationsOf draws them again from the day, the grade and the resets whenever they are
 * needed, so equal input must give an equal draw. Begin saves the document and thereby fixes the
 * grade. For a run, Rewards has to be asked before Finish, because Finish books the very things
 * that Rewards checks.
 */
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;

namespace Tavrin.Server.Stations;

/// <summary>A few stations a day to race at: some finishes and one win bring rewards.</summary>
public sealed class StationChallenge(Request request)
{
    private const string Settings = "stations.challenge.";

    private readonly Economy m_economy = request.Server.Economy;

    /// <summary>
    /// Resets are counted in the day's document, so a new day starts with the full number again.
    /// </summary>
    public int ResetsLeft => m_economy.Int(Settings + "resets") - Today.Resets;

    /// <summary>Today's stations, with keepers about as strong as the racer; a reset brings others.</summary>
    public List<StationDocument> Stations => StationsOf(Today);

    public ChallengeDocument Today => Of(request.Day);

    /// <summary>
    /// A day without a document gets a new one that isn't saved here. Until Begin, Reset or Finish
    /// saves it, its grade follows the racer's present one, and the stations drawn from it can
    /// change too.
    /// </summary>
    private ChallengeDocument Of(long day) =>
        request.Store.Find<ChallengeDocument>(request.UserId, day)
        ?? new ChallengeDocument
        {
            Owner = request.UserId,
            Id = day,
            Day = day,
            Grade = request.Service<PvpCard>().Now.Grade,
        };

    private List<StationDocument> StationsOf(ChallengeDocument challenge)
    {
        int count = m_economy.Int(Settings + "stations");
        Chance chance = request.Chance("stationChallenge", challenge.Day);
        double strength = request.Server.Pvp.Grade(challenge.Grade).Share;
        // The pool holds the stations whose keepers' Share is nearest to that of the grade. It has
        // to hold at least the stations of a round times the resets plus one, or the drawing below
        // runs out.
        List<StationDocument> left =
        [
            .. request
                .Server.Stations.All.OrderBy(station => Math.Abs(request.Server.People.All[station.Person].Share - strength))
                .Take(m_economy.Int(Settings + "among")),
        ];
        List<StationDocument> drawn = [];
        // Draws the rounds before the resets again and returns just the last one. With 3 stations
        // and 1 reset, 6 are drawn and the last 3 count; as drawn stations leave the pool, no
        // round repeats one of an earlier round.
        while (drawn.Count < count * (challenge.Resets + 1))
        {
            StationDocument station = chance.Pick(left);
            left.Remove(station);
            drawn.Add(station);
        }
        return drawn[^count..];
    }

    /// <summary>From the first look on the stations stay for the day, whatever the racer reaches.</summary>
    public void Begin()
    {
        if (request.Store.Find<ChallengeDocument>(request.UserId, request.Day) is null)
            request.Store.Save(Today);
    }

    public UgcChallenge Record()
    {
        ChallengeDocument today = Today;
        // Done goes on growing after the rewarded finishes are used up, as Finish adds further
        // stations; the Min keeps the shown count within its maximum.
        return new UgcChallenge
        {
            completeRewardCount = Math.Min(today.Done.Count, Completions),
            winRewardCount = today.HasWon ? 1 : 0,
            maxCompleteRewardCount = Completions,
            maxWinRewardCount = 1,
            restResetCount = ResetsLeft,
            rewardItemList =
            [
                Reward(Definitions.UgcChallenge.REWARD_TYPE_COMPLETE, Complete),
                Reward(Definitions.UgcChallenge.REWARD_TYPE_WIN, Win),
            ],
        };
    }

    public void Reset()
    {
        ChallengeDocument today = Today;
        request.Require(ResetsLeft > 0, ErrorCode.GAME_UGC_CHALLENGE_EXCEEDED_MAX_RESET_COUNT);
        // Done and HasWon stay as they are: finishes from before the reset still count towards the
        // completions, and a second win brings nothing more.
        today.Resets++;
        request.Store.Save(today);
    }

    /// <summary>What a run brings on top. Changes nothing.</summary>
    public List<SimpleItem> Rewards(StationDocument station, EntryDocument entry)
    {
        if (Counting(station, entry) is not { } challenge)
            return [];
        // A finish pays once for a station and only while fewer than Completions are done. The win
        // below is independent of that, so a repeated station can still bring it.
        List<SimpleItem> items = challenge.Done.Contains(station.Id) || challenge.Done.Count >= Completions ? [] : [Complete];
        if (entry.HasWon && !challenge.HasWon)
            items.Add(Win);
        return items;
    }

    public void Finish(StationDocument station, EntryDocument entry)
    {
        if (Counting(station, entry) is not { } challenge)
            return;
        if (!challenge.Done.Contains(station.Id))
            challenge.Done.Add(station.Id);
        // Once won, the day stays won, also when a later run is lost.
        challenge.HasWon |= entry.HasWon;
        request.Store.Save(challenge);
    }

    /// <summary>The challenge for which a run counts: that of the day on which it was driven, whenever its result is seen.</summary>
    private ChallengeDocument? Counting(StationDocument station, EntryDocument entry)
    {
        // The stations are those after the day's latest reset, so a run at a station of an earlier
        // round no longer counts.
        ChallengeDocument challenge = Of(request.Calendar.Day(entry.At));
        return entry.HasFinished && StationsOf(challenge).Exists(other => other.Id == station.Id) ? challenge : null;
    }

    public bool Contains(StationDocument station) => Stations.Exists(other => other.Id == station.Id);

    private int Completions => m_economy.Int(Settings + "completions");

    /// <summary>For each of the first finishes at another station.</summary>
    private SimpleItem Complete => Economy.ReadItem(m_economy.Value(Settings + "complete"));

    private SimpleItem Win => Economy.ReadItem(m_economy.Value(Settings + "win"));

    private static UgcChallengeRewardItem Reward(int type, SimpleItem item) =>
        new()
        {
            rewardType = type,
            itemId = item.itemId,
            rarity = item.rarity,
            quantity = item.quantity,
        };
}
