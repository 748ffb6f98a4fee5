using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>Stations that the server gives the player to visit, and how far that got.</summary>
public sealed class UgcStationDataListChallenge : UgcStationServerList
{
    private List<UgcChallengeSymbol> m_symbols = [];

    /// <summary>None before the first list.</summary>
    public Protocol.Records.UgcChallenge? UgcChallenge { get; private set; }

    private static CacheDataUgcChallenge Cache => CacheDataHolder.UgcChallenge;

    protected override HTTPConnection Ask() => HTTPQueue.Enqueue(Api.UgcChallengeList);

    protected override void Take(HTTPConnection connection)
    {
        if (connection.Response is not ApiTavrinResponseUgcChallengeChallengeList answer)
            return;
        UgcChallenge = answer.challenge;
        m_symbols = answer.challengeSymbolList;
        m_symbol_id_list = [.. m_symbols.Select(static symbol => symbol.symbolId)];
        RequestDocuments(m_symbol_id_list);
        if (answer.challenge is not { } challenge)
            return;
        Cache.RecordChallengeInfo(challenge.restResetCount, challenge, m_symbols);
        if (challenge.winRewardCount > 0)
            Cache.RecordAcquiredWonReward();
        Cache.Save();
    }

    public bool IsChallengeCompleted(int index) =>
        this[index] is { } row && m_symbols.Find(symbol => symbol.symbolId == row.symbolId)?.isRunCompletion == true;

    public bool IsInProgress() => IsSynchronizing() || Documents.IsSynchronizing();

    public static bool IsDisplayBadge()
    {
        var badges = Footer.BadgeManager.GetInstance();
        return Footer.BadgeManager.CheckBadgeFlagActive(
            badges.GetBadgeData(Button.FOOTER_GREAT_PRIZE_UGC, Protocol.Definitions.Badge.UGC_CHALLENGE_COUNT, 0),
            out _
        );
    }

    /// <summary>A race at one of the stations has counted.</summary>
    public static void SaveCompletedSymbolAndWon(int symbol_id, bool is_won)
    {
        if (is_won)
            Cache.RecordAcquiredWonReward();
        Cache.RecordCompletedReward(symbol_id);
        Cache.Save();
    }

    /// <summary>A refusal has to be followed by a look, too: another device may have changed them as often as the player may.</summary>
    public static void ResetChallengeStationList(Action on_answered) =>
        UgcUtility.Ask(Api.UgcChallengeReset, request: null, _ => on_answered());

    public override void Reset()
    {
        base.Reset();
        m_symbols = [];
    }
}
