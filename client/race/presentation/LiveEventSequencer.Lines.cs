/*
 * Finds the words for a queued request. ChooseLine narrows the collection to lines with the same
 * trigger and required condition, lets ListLanes work out which lanes are concerned, drops lines
 * whose further conditions fail, and takes one at random. VoicesOf then turns that line into
 * voices, with the lane numbers and names that go into them. It reads m_lane_no_list as ChooseLine
 * left it, so the two must run in this order and for the same request.
 */
namespace Tavrin.Client.Race;

/// <summary>Which lines fit a moment, and whom they name.</summary>
public sealed partial class LiveEventSequencer
{
    /// <summary>Seconds between two machines of which the announcer says that they are both gone.</summary>
    private const float Together = 0.5f;

    /// <summary>The lanes that the current line is about, the most important first.</summary>
    private readonly List<byte> m_lane_no_list = [];
    private readonly List<LiveVoiceData> m_live_data_list = [];

    /// <summary>In this race. They come again only where there is no other word for it.</summary>
    private readonly HashSet<LiveVoiceData> m_said = [];

    private LiveVoiceData? ChooseLine(VoiceQueue request)
    {
        m_live_data_list.Clear();
        foreach (LiveVoiceData line in m_live_data_collection!.m_live_data_list)
            if (
                line.m_trigger == request.Trigger
                && line.m_require_condition.Type == request.RequireCondition
                && (
                    request.RequireCondition == LiveVoiceData.ConditionType.None
                    || line.m_require_condition.Value == request.RequireConditionValue
                )
            )
                m_live_data_list.Add(line);
        if (m_live_data_list.Count == 0)
            return null;
        // Has to come before the conditions are checked, because MachineCount and MachineCountGE
        // count this list.
        ListLanes(request);
        m_live_data_list.RemoveAll(line => !IsSatisfied(line, request));
        if (m_live_data_list.Count == 0)
            return null;
        // Lines already said go out only while an unsaid one is left, so the draw below always has
        // something to draw from.
        if (!m_live_data_list.TrueForAll(m_said.Contains))
            m_live_data_list.RemoveAll(m_said.Contains);
        LiveVoiceData chosen = m_live_data_list[MathUtility.Random.Next(m_live_data_list.Count)];
        // Counts as said once it is chosen, even if the player then doesn't play it.
        m_said.Add(chosen);
        return chosen;
    }

    private void ListLanes(VoiceQueue request)
    {
        m_lane_no_list.Clear();
        // As a uint, an index of -1 becomes 4294967295 and fails the same test as one beyond the
        // end.
        EventTimeLine.EventInfo? info =
            request.Data is { } data && (uint)request.EventInfoIndex < (uint)data.EventInfoList.Count
                ? data.EventInfoList[request.EventInfoIndex]
                : null;
        if (request.Data is null)
        {
            // Without event data the lanes come from whoever listens to OnRequestRankList; with no
            // listener the list stays empty.
            OnRequestRankList?.Invoke(m_lane_no_list, false);
        }
        else if (info?.Type is EventTimeLine.EventType.LeadChange or EventTimeLine.EventType.Retire)
        {
            m_lane_no_list.AddRange(info.LaneNo);
            // The lane that opened the event stays in any case. The others of its group are named
            // only when they are gone or nearly so, or a machine would be reported out while it
            // still runs.
            if (info.Type == EventTimeLine.EventType.Retire)
                m_lane_no_list.RemoveAll(lane => lane != info.LaneNo[0] && StillRuns(lane));
        }
        else if (info is not null && request.Trigger == LiveTrigger.Goal && OnRequestRankList is { } ask)
        {
            ask(m_lane_no_list, true);
            // GetEventDataOfGoal returns only events with a ranking, so there is a first entry.
            // Remove and Insert put the winner in front whether or not the answer held it already.
            byte winner = request.Data.Ranking[0];
            m_lane_no_list.Remove(winner);
            m_lane_no_list.Insert(0, winner);
        }
        else
        {
            m_lane_no_list.AddRange(request.Data.Ranking);
        }
    }

    /// <summary>Some leave the course at the same place, but seconds later.</summary>
    private bool StillRuns(int lane) => GetComponent<RaceManager>()?.GetRailController(lane) is { SecondsLeft: > Together };

    private bool IsSatisfied(LiveVoiceData line, VoiceQueue request)
    {
        foreach (LiveVoiceData.ConditionData condition in line.m_sub_conditions)
        {
            // A None ends the list: conditions after it aren't looked at. An empty list counts as
            // satisfied.
            if (condition.Type == LiveVoiceData.ConditionType.None)
                return true;
            if (!IsSatisfied(condition.Type, condition.Value, request))
                return false;
        }
        return true;
    }

    /// <summary>
    /// TimeDiffLE and TimeDiffGE both leave out equality. The gap of a lone machine, int.MaxValue,
    /// passes the second and fails the first. Types that aren't listed count as met.
    /// </summary>
    private bool IsSatisfied(LiveVoiceData.ConditionType type, int value, VoiceQueue request) =>
        type switch
        {
            LiveVoiceData.ConditionType.MachineCount => m_lane_no_list.Count == value,
            LiveVoiceData.ConditionType.MachineCountGE => m_lane_no_list.Count >= value,
            LiveVoiceData.ConditionType.TimeDiffLE => request.Data is { } data && data.MargineOf < value,
            LiveVoiceData.ConditionType.TimeDiffGE => request.Data is { } data && data.MargineOf > value,
            LiveVoiceData.ConditionType.IsPoleTo => request.Data is { PoleTo: true },
            LiveVoiceData.ConditionType.ProgressGE => request.Data is { } data && data.Progress >= value,
            LiveVoiceData.ConditionType.SectionName or LiveVoiceData.ConditionType.NewRecord => request.ExtraData == value,
            LiveVoiceData.ConditionType.ClimaxGroup => ResourceUtility.GetClimaxData((short)request.ExtraData).Group == value,
            LiveVoiceData.ConditionType.RaceCategory => m_race_category == value,
            LiveVoiceData.ConditionType.EventType => m_event_type == value,
            LiveVoiceData.ConditionType.RaceRound => m_race_round == value,
            _ => true,
        };

    /// <summary>Each voice that names somebody goes on where the one before stopped.</summary>
    private List<SESequencePlayer.SEData> VoicesOf(LiveVoiceData line)
    {
        var voices = new List<SESequencePlayer.SEData>();
        // Index of the next lane to name. With lanes 3, 1, 2 a LaneNo voice names 3, and a
        // LaneList voice after it names 1 and 2. LaneNo_Next and LaneList begin at index 1 at the
        // earliest, so they pass over the most important lane even when nothing named it.
        int named = 0;
        foreach (int id in line.m_voice_id_list)
        {
            VoiceData voice = ResourceUtility.GetVoiceData((short)id);
            // An answer that carries another number is skipped, and the rest of the line still
            // plays.
            if (voice.VoiceID != id)
                continue;
            voices.Add(
                new SESequencePlayer.SEData(
                    id,
                    voice.TextID,
                    voice.ImageID,
                    voice.SelectorType,
                    voice.SelectorType switch
                    {
                        VoiceSelector.LaneNo => LaneAndMachine(named),
                        VoiceSelector.LaneNo_Next => LaneAndMachine(Math.Max(named, 1)),
                        VoiceSelector.LaneList => Lanes(Math.Max(named, 1), m_lane_no_list.Count),
                        VoiceSelector.LaneNameList => m_lane_no_list.Count - named >= 2 ? Lanes(named, named + 2) : null,
                        _ => null,
                    }
                )
            );
            if (voice.SelectorType != VoiceSelector.None)
                named++;
        }
        return voices;
    }

    private List<SESequencePlayer.SelectorData>? LaneAndMachine(int index)
    {
        // A line may name more machines than are concerned; the voice then gets nothing to fill
        // in. A machine that wasn't registered goes by number 0 and an empty name.
        if (index >= m_lane_no_list.Count)
            return null;
        byte lane = m_lane_no_list[index];
        MachineCharaData? machine = m_machine_chara_list.Find(one => one.LaneNo == lane);
        return [Lane(lane), new SESequencePlayer.SelectorData(machine?.CharacterID ?? 0, machine?.CharacterName ?? "")];
    }

    /// <summary>
    /// An empty or reversed span gives null, where the range itself would throw on a reversed one.
    /// </summary>
    private List<SESequencePlayer.SelectorData>? Lanes(int from, int to) => from < to ? [.. m_lane_no_list[from..to].Select(Lane)] : null;

    private static SESequencePlayer.SelectorData Lane(byte lane) => new(lane, lane.ToString());
}
