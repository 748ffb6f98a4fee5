using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What the announcer may be asked to speak of.</summary>
public enum LiveTrigger
{
    Paddock, SwitchOperate, ReadySignal, EntryStart, Start, FinalLap, Goal, Retire, RetireLapBehind, FromTopGoal, RaceSituation, ClimaxChallenge, ClimaxClear, RaceResult, SpecialMove,
}

/// <summary>The live commentary. Silent until it has voices: it takes every request and says nothing.</summary>
public sealed class LiveEventSequencer : Component
{
    public sealed record MachineCharaData(byte LaneNo, short CharacterID, string CharacterName);

    public event Action<List<byte>, bool>? OnRequestRankList;
    private readonly List<MachineCharaData> m_characters = [];
    public bool IsLocked { get; private set; }

    public bool Setup(RaceResultRecord record, int race_event_type) => false;
    public void ReplaceEventTimeline(RaceResultRecord record) { }
    public void RegisterMachineCharaData(MachineCharaData data) => m_characters.Add(data);
    public void LockRequest() => IsLocked = true;
    public void UnlockRequest() => IsLocked = false;
    public void Request(LiveTrigger trigger) { }
    /// <summary>(number of the announcer's picture, number of the text, what goes into it): a line begins.</summary>
    public event Action<int, int, List<string>>? OnTrackText;
    /// <summary>A line is being spoken.</summary>
    public bool IsPlaying => false;
    public void RequestRaceResult(bool is_finishers, bool is_new_record) { }
    public void RequestRemainMachineCount(int count) { }
    internal void Track(int image, int text, List<string> parameters) => OnTrackText?.Invoke(image, text, parameters);
    public void RequestGoal(int lane) { }
    public void RequestRetire(int lane, bool is_behind) { }
    public void RequestRaceSituation(int record_index, int lane) { }
    public void RequestClimaxChallenge(short id) { }
    public void RequestClimaxClear(short id) { }
    public void RequestSpecialMove(int lane, int special_move_id) { }
    internal void AskForRanks(List<byte> ranks, bool includes_finished) => OnRequestRankList?.Invoke(ranks, includes_finished);
}
