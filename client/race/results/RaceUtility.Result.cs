/*
 * Builds the ranking of a race in two passes and answers what the result screens ask of it.
 * SetupResultList makes the rows from the played record, and UpdataRaceResult then writes the
 * server's figures over them, or falls back on RankByTime when there are none. Rows are matched to
 * lanes and server machines by the start lane, so LaneNo must stay as it was set. Both ways end in
 * SortResultList, which changes the list in place. The music, the advice and the machine settings
 * are read from the finished rows, so they are to be asked for afterwards.
 */
using Tavrin.Protocol.Records;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Race;

public static partial class RaceUtility
{
    /// <summary>From a played race to its ranking: first out of the record, then with what the server says.</summary>
    public static class Result
    {
        public const int DEFAULT_RETIRE_CODE = 137,
            TUTORIAL_RETIRE_CODE = 135,
            LAPPED_RETIRE_CODE = 107;
        private const int ResultTop = 21,
            ResultGpNo1 = 23; // music
        internal const int ResultNormal = 22;

        /// <summary>
        /// Some members share their names with the music ids above but not their values. Within
        /// this class a bare ResultTop is the id 21, while ResultBgmType.ResultTop is a kind of
        /// occasion that GetResultBgmId translates into an id.
        /// </summary>
        public enum ResultBgmType
        {
            ResultTop,
            ResultGpNo1,
            ResultFinishCourse,
            ResultNormal,
        }

        public static bool IsGhostData(RaceRecord record) => record.ghost != 0;

        /// <summary>
        /// The cast turns a negative index into a huge one, so a single comparison rejects both
        /// ends: -1 becomes 4294967295 and gives null.
        /// </summary>
        private static Machine? MachineOf(RaceResultRecord race, RaceRecord lane) =>
            (uint)lane.machineIndex < (uint)race.machineList.Count ? race.machineList[lane.machineIndex] : null;

        /// <summary>A row for each lane but ghosts. Until the server's result comes all finishers share the first place.</summary>
        public static void SetupResultList(
            string own_profile_id,
            RaceResultRecord? race_record,
            bool is_racer_class,
            out List<RankData> rows
        )
        {
            rows = [];
            if (race_record is null)
                return;
            foreach (RaceRecord lane in race_record.raceRecordList)
            {
                // A lane whose machineIndex points outside the machine list gets no row either, so
                // there can be fewer rows than lanes.
                if (IsGhostData(lane) || MachineOf(race_record, lane) is not { } machine)
                    continue;
                // The last record decides how the run ended and in what time. A lane needs at
                // least one, as ^1 throws on an empty list.
                SectionRecord last = lane.sectionRecordList[^1];
                bool retired = IsCourseOut(last.status);
                rows.Add(
                    new RankData
                    {
                        ResultRank = retired ? RankData.Rank.Retire : RankData.Rank.Rank_1st,
                        ResultTime = retired ? -last.passageTime : last.passageTime,
                        RetireReason =
                            !retired ? 0
                            : IsLapBehind(last.status) ? LAPPED_RETIRE_CODE
                            : DEFAULT_RETIRE_CODE,
                        ProfileID = machine.profileId,
                        IsOwn = machine.profileId == own_profile_id,
                        IsNpc = machine.machineId < 0,
                        RacerName = lane.name,
                        UserDisplayData = machine.userDisplayData.DeepClone()!,
                        LaneNo = lane.startLane,
                        MachineName = machine.name,
                        RacerClass = is_racer_class ? machine.classLevel?.image ?? "" : "",
                    }
                );
            }
        }

        /// <summary>
        /// Retire is the highest rank, so who dropped out comes last. Their times are negative,
        /// which puts the one who lasted longest first among them: -90000 stands before -60000. The
        /// lane settles equal times, because List.Sort does not keep the order of equal rows.
        /// </summary>
        public static void SortResultList(List<RankData>? rows) =>
            rows?.Sort(
                static (a, b) =>
                    a.ResultRank != b.ResultRank ? a.ResultRank.CompareTo(b.ResultRank)
                    : a.ResultTime != b.ResultTime ? a.ResultTime.CompareTo(b.ResultTime)
                    : a.LaneNo.CompareTo(b.LaneNo)
            );

        /// <summary>Places by time, for results that no server has ranked.</summary>
        public static void RankByTime(List<RankData>? rows)
        {
            // Finishers must still share one rank here, as SetupResultList leaves them, or the old
            // ranks would count before the times.
            SortResultList(rows);
            // Retired rows are sorted to the end, so i counts finishers only. Times of 81000 and
            // 80000 and a retired -50000 become 80000 as first, 81000 as second and the retired
            // row unchanged. The limit matters from the sixth finisher on, whose index 5 would
            // otherwise mean Retire.
            for (int i = 0; i < rows?.Count; i++)
                if (rows[i].ResultRank != RankData.Rank.Retire)
                    rows[i].ResultRank = (RankData.Rank)Math.Min(i, (int)RankData.Rank.Rank_5th);
        }

        /// <summary>Takes over the server's times, speeds and places. Without its rows the places follow from the times.</summary>
        public static void UpdataRaceResult(List<RaceResultMachine>? machines, List<RankData>? rows)
        {
            if (rows is null)
                return;
            if (machines is not { Count: > 0 })
            {
                RankByTime(rows);
                return;
            }
            foreach (RaceResultMachine machine in machines)
            {
                // A server machine without a row, such as one whose lane was left out, is passed
                // over.
                if (rows.Find(row => row.LaneNo == machine.startLane) is not { } row)
                    continue;
                if (machine.time < 0)
                    row.RetireReason = machine.raceResultAdviceTriggerId;
                row.AwakeningSkillActvCount = machine.awakeningSkillAcvCount;
                // A machine without a positive time keeps the speeds its row already has.
                if (machine.time >= 1)
                {
                    row.MaxSpeed = machine.maxSpeed;
                    row.AverageSpeed = machine.averageSpeed;
                }
                row.ResultTime = machine.time;
                // The server counts places from 1 and the enum from 0: position 1 gives Rank_1st,
                // and position 7 is held at Rank_5th so that it cannot run into Retire. An advice
                // id makes the row retired whatever its position.
                row.ResultRank =
                    machine.raceResultAdviceTriggerId != 0 || machine.time < 0
                        ? RankData.Rank.Retire
                        : (RankData.Rank)Math.Clamp(machine.position - 1, 0, (int)RankData.Rank.Rank_5th);
            }
            SortResultList(rows);
        }

        /// <summary>The machines of the rows, in their order, as settings of their own.</summary>
        public static List<MachineSetting> SetupResultMachineSettings(List<RankData>? rows, RaceResultRecord? race_record)
        {
            var settings = new List<MachineSetting>();
            if (rows is null || race_record is null)
                return settings;
            // A row whose lane or machine is not found adds nothing, so an index into the settings
            // fits the rows only when all were found.
            foreach (RankData row in rows)
                if (
                    race_record.raceRecordList.Find(lane => !IsGhostData(lane) && lane.startLane == row.LaneNo) is { } lane
                    && MachineOf(race_record, lane) is { } machine
                )
                    settings.Add(
                        new MachineSetting { name = machine.name, machinePartsSettingList = machine.machinePartsSettingList.DeepClone()! }
                    );
            return settings;
        }

        /// <summary>0 when none of the machines is the player's.</summary>
        public static int GetOwnMachineLaneNo(string own_profile_id, RaceResultRecord? race_record) =>
            race_record
                ?.raceRecordList.Find(lane => !IsGhostData(lane) && MachineOf(race_record, lane)?.profileId == own_profile_id)
                ?.startLane
            ?? 0;

        /// <summary>The advice that fits the player's retirement; 0 = none.</summary>
        public static int GetRecommendID(List<RankData>? rows) =>
            rows?.Find(static row => row.IsOwn && row.RetireReason >= 1)?.RetireReason ?? 0;

        /// <summary>Without a judgement of the run, which the server may have refused, what its record tells.</summary>
        public static int GetRetireReason(int judged, RankData? own) =>
            judged != 0 ? judged
            : own?.RetireReason is > 0 and var recorded ? recorded
            : DEFAULT_RETIRE_CODE;

        public static void ReplaceRetireReasonForTutorial(List<RankData> rows)
        {
            // Goes by the rank and not by an earlier reason, so it has to run after the ranks are
            // final. It touches the retired rows of all racers, not just the player's.
            foreach (RankData row in rows)
                if (row.ResultRank == RankData.Rank.Retire)
                    row.RetireReason = TUTORIAL_RETIRE_CODE;
        }

        public static int GetResultBgmId(RankData? own, ResultBgmType type)
        {
            // A missing row is dealt with here, so the switch below can rely on own. For third
            // place ResultFinishCourse gives 21, ResultGpNo1 also 21, but ResultTop gives 22. A
            // retired player gets 22 with each type.
            if (own is null || type == ResultBgmType.ResultFinishCourse)
                return own is null || own.ResultRank == RankData.Rank.Retire ? ResultNormal : ResultTop;
            return type switch
            {
                ResultBgmType.ResultGpNo1 => own.ResultRank switch
                {
                    RankData.Rank.Rank_1st => ResultGpNo1,
                    RankData.Rank.Rank_2nd or RankData.Rank.Rank_3rd => ResultTop,
                    _ => ResultNormal,
                },
                ResultBgmType.ResultTop => own.ResultRank == RankData.Rank.Rank_1st ? ResultTop : ResultNormal,
                _ => ResultNormal,
            };
        }

        /// <summary>Who dropped out hears the second piece of the usual music.</summary>
        public static void PlayResultBGM(RankData? own, ResultBgmType type) =>
            SoundUtility.PlayBGMWithBlock(GetResultBgmId(own, type), own is { ResultRank: RankData.Rank.Retire } ? 1 : 0);
    }
}
