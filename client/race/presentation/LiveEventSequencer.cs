/*
 * Speaks about a race, one line at a time. Setup must succeed first: it reads the record into a
 * time line and picks the collection of lines, and without a time line requests are dropped. The
 * Request methods lead to Queue, which keeps a single waiting request in m_next_voice_event and
 * enables the component. OnUpdate takes it, weighs it against the line being spoken in
 * m_last_voice_event, and plays the voices found for it. The player's OnEndPlay leads to
 * EndPlaySequence, which clears the way for less important requests.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What the announcer may be asked to speak of.</summary>
public enum LiveTrigger
{
    Paddock,
    SwitchOperate,
    ReadySignal,
    EntryStart,
    Start,
    FinalLap,
    Goal,
    Retire,
    RetireLapBehind,
    FromTopGoal,
    RaceSituation,
    ClimaxChallenge,
    ClimaxClear,
    RaceResult,
    SpecialMove,
}

/// <summary>
/// The live commentary. Playback and displays ask for a word about a moment; the most important request of a frame is answered with
/// one of the lines that fit, unless something as important is being said.
/// </summary>
public sealed partial class LiveEventSequencer : Component
{
    /// <summary>
    /// Compared by order, so the place of a new member decides what it outranks.
    /// </summary>
    private enum LivePriority
    {
        BOTTOM,
        LOW,
        MIDDLE,
        HIGH,
        HIGHER,
        TOP,
    }

    /// <summary>
    /// The numbers go to GetLiveDataCollection as they are, and ChooseData treats those above
    /// EventFinal as variants that may fall back on the usual lines. A new member has to respect
    /// both.
    /// </summary>
    private enum LiveType
    {
        Lane3 = 1,
        Lane5,
        EventFinal,
        Lane3_Solo,
        Lane5_Solo,
        Lane3_NoCircuit,
        Lane5_NoCircuit,
    }

    private const int FinalRound = 9;

    /// <summary>Seconds after a line in which nobody needs to hear how the race stands.</summary>
    private const float Breath = 4;

    public sealed record MachineCharaData(byte LaneNo, short CharacterID, string CharacterName);

    private readonly record struct VoiceQueue(LiveTrigger Trigger, LivePriority Priority)
    {
        public EventTimeLine.EventData? Data { get; init; }
        /// <summary>
        /// Minus one means no particular event of Data. The initializer runs with the primary
        /// constructor but not for default(VoiceQueue), where the index would be 0 and point at the
        /// first event.
        /// </summary>
        public int EventInfoIndex { get; init; } = -1;
        public LiveVoiceData.ConditionType RequireCondition { get; init; }
        public int RequireConditionValue { get; init; }
        public int ExtraData { get; init; }
    }

    private readonly List<MachineCharaData> m_machine_chara_list = [];
    private SESequencePlayer? m_voice_player;
    private EventTimeLine? m_event_time_line;
    private LiveDataCollection? m_live_data_collection;
    /// <summary>
    /// The first is being spoken and is null in silence; the second waits for OnUpdate. There is no
    /// longer queue, so a request that is turned down is lost.
    /// </summary>
    private VoiceQueue? m_last_voice_event,
        m_next_voice_event;
    private int m_race_category,
        m_event_type,
        m_race_round;
    /// <summary>
    /// True only during Play, so that the end of an interrupted line isn't taken for the end of the
    /// new one.
    /// </summary>
    private bool m_is_requesting;
    private double m_quiet_until;

    /// <summary>(number of the announcer's picture, number of the text, what goes into it): a line begins.</summary>
    public event Action<int, int, List<string>>? OnTrackText;

    /// <summary>Fills in the lanes as they run; with true also those that have finished.</summary>
    public event Action<List<byte>, bool>? OnRequestRankList;

    /// <summary>Machines run up before the signal: nothing of that is news.</summary>
    public bool IsLocked { get; private set; }

    /// <summary>A line is being spoken.</summary>
    public bool IsPlaying => m_voice_player.OrNull()?.IsPlaying() ?? false;

    protected override void OnCreated()
    {
        m_voice_player = GetComponent<SESequencePlayer>() ?? AddComponent<SESequencePlayer>();
        // With nothing waiting OnUpdate has no work; Queue switches it on.
        Enabled = m_next_voice_event is not null;
    }

    /// <summary>False when there is nothing to say about this race.</summary>
    public bool Setup(RaceResultRecord record, int race_event_type)
    {
        // The player is made in OnCreated and given up in OnDestroyed; outside that span there is
        // nothing to speak with.
        if (m_voice_player == null)
            return false;
        m_event_time_line = EventTimeLine.Parse(record);
        m_live_data_collection = m_event_time_line is { } line ? ChooseData(line, record, race_event_type) : null;
        if (m_live_data_collection is null)
        {
            // Goes null together with the collection: Queue tests only the time line, while
            // ChooseLine counts on the collection being there.
            m_event_time_line = null;
            return false;
        }
        // A line remembered from another race would hold back all requests that aren't more
        // important than it.
        m_last_voice_event = m_next_voice_event = null;
        m_quiet_until = 0;
        m_said.Clear();
        m_voice_player.Setup(GetComponent<SoundPlayer>() ?? AddComponent<SoundPlayer>(), ResourceUtility.VoiceCueSheetName);
        // Taken off first, so that a second Setup doesn't make the handlers run twice for each
        // line.
        m_voice_player.OnStartTrackText -= StartTrackText;
        m_voice_player.OnStartTrackText += StartTrackText;
        m_voice_player.OnEndPlay -= EndPlaySequence;
        m_voice_player.OnEndPlay += EndPlaySequence;
        return true;
    }

    /// <summary>For races whose own lane got other times by the start reaction.</summary>
    public void ReplaceEventTimeline(RaceResultRecord record)
    {
        // A record that can't be parsed leaves the old time line in place. A request that already
        // waits keeps the event data of the old one.
        if (m_event_time_line is not null)
            m_event_time_line = EventTimeLine.Parse(record) ?? m_event_time_line;
    }

    public void RegisterMachineCharaData(MachineCharaData data)
    {
        // The first entry for a lane stays, and Setup doesn't clear the list.
        if (!m_machine_chara_list.Exists(known => known.LaneNo == data.LaneNo))
            m_machine_chara_list.Add(data);
    }

    private LiveDataCollection? ChooseData(EventTimeLine line, RaceResultRecord record, int race_event_type)
    {
        // The decimal digits carry three values: 12309 gives category 1, type 23 and round 9,
        // which is the final.
        m_race_category = race_event_type / 10000;
        m_event_type = race_event_type / 100 % 100;
        m_race_round = race_event_type % 100;
        LiveType usual = line.LaneCount == 5 ? LiveType.Lane5 : LiveType.Lane3;
        // The first match wins: final, then no circuit, then solo. A solo race in the final round
        // thus gets the lines of the final.
        LiveType type =
            m_race_round == FinalRound ? LiveType.EventFinal
            : RaceUtility.IsNoCircuitRace(record)
                ? usual == LiveType.Lane5 ? LiveType.Lane5_NoCircuit
                    : LiveType.Lane3_NoCircuit
            : RaceUtility.IsSoloRace(record)
                ? usual == LiveType.Lane5 ? LiveType.Lane5_Solo
                    : LiveType.Lane3_Solo
            : usual;
        // Only the solo and no-circuit variants fall back on the usual lines. A final without a
        // collection of its own gives null, and Setup then returns false.
        return ResourceUtility.GetLiveDataCollection((int)type, line.TotalSectionCount)
            ?? (type > LiveType.EventFinal ? ResourceUtility.GetLiveDataCollection((int)usual, line.TotalSectionCount) : null);
    }

    /// <summary>In the middle of a sentence: the race that it is about is over.</summary>
    public void FallSilent()
    {
        // Emptied before Stop, so that an OnEndPlay raised during it finds nothing waiting and
        // leaves the component disabled.
        m_next_voice_event = null;
        m_voice_player.OrNull()?.Stop();
    }

    // Requests

    public void LockRequest() => IsLocked = true;

    public void UnlockRequest() => IsLocked = false;

    public void Request(LiveTrigger trigger) => Queue(trigger, 0, 0);

    public void RequestGoal(int lane) => Queue(LiveTrigger.Goal, 0, lane);

    public void RequestRetire(int lane, bool is_behind) => Queue(is_behind ? LiveTrigger.RetireLapBehind : LiveTrigger.Retire, 0, lane);

    public void RequestRemainMachineCount(int count) => Queue(LiveTrigger.FromTopGoal, 0, count);

    /// <summary>Comes with every piece of every lane: nothing is made for those where nothing happens.</summary>
    public void RequestRaceSituation(int record_index, int lane)
    {
        // Known lets through events of every type; MakeRequest then keeps only the lane that led
        // at a twentieth of the race.
        if (m_event_time_line?.Known(record_index) is not null)
            Queue(LiveTrigger.RaceSituation, record_index, lane);
    }

    public void RequestClimaxChallenge(short id) => Queue(LiveTrigger.ClimaxChallenge, id, 0);

    public void RequestClimaxClear(short id) => Queue(LiveTrigger.ClimaxClear, id, 0);

    /// <summary>
    /// The two flags travel as numbers: the new record ends up in ExtraData, the finishers in the
    /// value that a line must require.
    /// </summary>
    public void RequestRaceResult(bool is_finishers, bool is_new_record) =>
        Queue(LiveTrigger.RaceResult, is_new_record ? 1 : 0, is_finishers ? 1 : 0);

    public void RequestSpecialMove(int lane, int special_move_id) => Queue(LiveTrigger.SpecialMove, special_move_id, lane);

    private static LivePriority PriorityOf(LiveTrigger trigger) =>
        trigger switch
        {
            LiveTrigger.ReadySignal or LiveTrigger.FinalLap => LivePriority.LOW,
            LiveTrigger.Start => LivePriority.MIDDLE,
            LiveTrigger.Retire or LiveTrigger.RetireLapBehind or LiveTrigger.RaceResult => LivePriority.HIGH,
            LiveTrigger.SpecialMove => LivePriority.HIGHER,
            LiveTrigger.Goal => LivePriority.TOP,
            _ => LivePriority.BOTTOM,
        };

    /// <summary>The first of the most important requests of a frame stays.</summary>
    private void Queue(LiveTrigger trigger, int about, int lane)
    {
        // Requests made while locked are lost, not put off until UnlockRequest. One that waited
        // before the lock is still spoken.
        if (m_event_time_line is null || IsLocked)
            return;
        LivePriority priority = PriorityOf(trigger);
        if (m_next_voice_event is { } waiting && waiting.Priority >= priority)
            return;
        // A moment that the time line doesn't know leaves the waiting request as it was.
        if (MakeRequest(m_event_time_line, new VoiceQueue(trigger, priority), about, lane) is not { } request)
            return;
        m_next_voice_event = request;
        Enabled = true;
    }

    /// <summary>
    /// What about and lane mean depends on the trigger: lane is a count for FromTopGoal and a flag
    /// for RaceResult; about is a section, a climax id, a special move id or the flag for a new
    /// record.
    /// </summary>
    private static VoiceQueue? MakeRequest(EventTimeLine line, VoiceQueue request, int about, int lane)
    {
        int index;
        EventTimeLine.EventData? data;
        switch (request.Trigger)
        {
            case LiveTrigger.FinalLap:
                data = line.GetEventDataOfFinalLap(out index);
                break;
            case LiveTrigger.Goal:
                data = line.GetEventDataOfGoal(lane);
                // Passes over retirements at the finish, because ListLanes would answer such an
                // event with the lanes that dropped out. A lane other than the winner's gets no
                // data, so its goal makes no request.
                index = data?.Find(static info => info.Type != EventTimeLine.EventType.Retire) ?? -1;
                break;
            case LiveTrigger.Retire or LiveTrigger.RetireLapBehind:
                data = line.GetEventDataOfRetire(lane, out index);
                break;
            case LiveTrigger.RaceSituation:
                data = line.GetEventDataOfProgress(about, lane, out index);
                request = request with
                {
                    RequireCondition = LiveVoiceData.ConditionType.Progress,
                    RequireConditionValue = data?.Progress ?? 0,
                };
                break;
            case LiveTrigger.FromTopGoal:
                // Data stays null here, so ListLanes asks its listener for the lanes that are
                // still running.
                return request with { RequireCondition = LiveVoiceData.ConditionType.MachineCount, RequireConditionValue = lane };
            case LiveTrigger.ClimaxChallenge or LiveTrigger.ClimaxClear:
                return request with { ExtraData = about };
            case LiveTrigger.RaceResult:
                return request with
                {
                    Data = line.GetEventDataOfResult(),
                    RequireCondition = LiveVoiceData.ConditionType.Finishers,
                    RequireConditionValue = lane,
                    ExtraData = about,
                };
            case LiveTrigger.SpecialMove:
                return request with
                {
                    Data = EventTimeLine.GetEventDataOfSpecialMove(lane),
                    RequireCondition = LiveVoiceData.ConditionType.SpecialMoveID,
                    RequireConditionValue = about,
                };
            default:
                return request;
        }
        // FinalLap, Goal, Retire, RetireLapBehind and RaceSituation end here: they are about an
        // event, and without one there is nothing to say.
        return data is null ? null : request with { Data = data, EventInfoIndex = index };
    }

    // Speaking

    protected override void OnUpdate()
    {
        // Runs once for a request; Queue or EndPlaySequence switches it on again.
        Enabled = false;
        if (m_next_voice_event is not { } request)
            return;
        m_next_voice_event = null;
        // What is less important than the line being spoken is old news when it ends.
        if (m_last_voice_event is { } speaking && speaking.Priority >= request.Priority)
            return;
        // After a line that ends at 100 s, requests about the situation are dropped until 104 s,
        // while other triggers are answered at once.
        if (request.Trigger == LiveTrigger.RaceSituation && App.Current.Clock.Time < m_quiet_until)
            return;
        if (ChooseLine(request) is not { } line || VoicesOf(line) is not { Count: > 0 } voices)
            return;
        m_last_voice_event = request;
        // Play may end the old line and raise OnEndPlay within this call. m_last_voice_event
        // already holds the new request by then, and the flag keeps EndPlaySequence from clearing
        // it.
        m_is_requesting = true;
        bool is_heard = m_voice_player!.Play(voices, line.m_sub_voice_id != 0 ? line.m_sub_voice_id : -1);
        m_is_requesting = false;
        // With no line playing, a request left here would hold back later ones of the same or
        // lower priority.
        if (!is_heard)
            m_last_voice_event = null;
    }

    /// <summary>
    /// The texts keep the order in which VoicesOf listed them, lane before name; with nothing to
    /// fill in, listeners get an empty list and not null.
    /// </summary>
    private void StartTrackText(VoiceImageType image_id, int text_id, List<SESequencePlayer.SelectorData>? named) =>
        OnTrackText?.Invoke((int)image_id, text_id, [.. (named ?? []).Select(static one => one.Text)]);

    private void EndPlaySequence()
    {
        if (m_is_requesting)
            return; // the old line ends because of the new one
        m_last_voice_event = null;
        m_quiet_until = App.Current.Clock.Time + Breath;
        // A request may have been queued since the last OnUpdate; the component must stay enabled
        // for it.
        Enabled = m_next_voice_event is not null;
    }

    /// <summary>
    /// Without the player, IsPlaying answers false and a later Setup is refused.
    /// </summary>
    protected override void OnDestroyed() => (m_voice_player, m_last_voice_event, m_next_voice_event) = (null, null, null);
}
