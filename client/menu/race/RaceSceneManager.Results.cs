/*
 * Turns the finished race record into the arguments of one result screen: normal, practice or
 * team. PrepareResult builds the shared rows and passes them to one of three Prepare methods,
 * which draw on LapTimes and CompareRuns for lap times and the speed comparison. ResultRows later
 * leads to that same list, so changes made when the server's result arrives reach the screen's
 * arguments. AddReaction needs a prepared screen too, and shifts the own times in it and in the
 * replay timeline.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the screen at the end shows: exactly one of the three is there.</summary>
public sealed partial class RaceSceneManager
{
    private RaceResultHUD.SceneArgs? m_normal_result;
    private RacePracticeResultHUD.SceneArgs? m_practice_result;
    private RaceTeamCourseTimeAttackResultHUD.SceneArgs? m_team_result;

    /// <summary>The lane that the displays follow; 0 without an own machine.</summary>
    private int m_target_lane_no;

    /// <summary>
    /// Takes the rows of whichever screen was prepared; before PrepareResult has run, all three are
    /// null and this throws.
    /// </summary>
    private List<RankData> ResultRows => m_normal_result?.ResultList ?? m_practice_result?.ResultList ?? m_team_result!.ResultList;
    private int PieceCount => m_record.courseData!.sectionList.Sum(static piece => SectionFactory.GetGroupSectionCount(piece.itemId));
    /// <summary>
    /// Throws when the record holds nothing but ghosts.
    /// </summary>
    private RaceRecord FirstRun => m_record.raceRecordList.First(static run => !RaceUtility.Result.IsGhostData(run));

    /// <summary>
    /// Goes by the profile of the machine, so a ghost of the player's own earlier run is own as
    /// well. Callers that want the current run must also rule out ghosts.
    /// </summary>
    private bool IsOwn(RaceRecord run) => m_record.machineList[run.machineIndex].profileId == OwnProfileId;

    /// <summary>
    /// The lane is set first because the practice and team methods replace it with the lane of the
    /// run they show. Practice is tested before team, so a race that is both gets the practice
    /// screen.
    /// </summary>
    private void PrepareResult()
    {
        m_target_lane_no = OwnLane;
        if (!IsPractice || RaceType == SceneArgs.Type.UGC_TEST_RUN)
            m_message_list = m_args.NpcMessageList; // until a result brings its own
        RaceUtility.Result.SetupResultList(OwnProfileId, m_record, ShowsRacerClass, out List<RankData> rows);
        if (IsPractice)
            PreparePracticeResult(rows);
        else if (IsForTeam)
            PrepareTeamResult(rows);
        else
            PrepareNormalResult(rows);
    }

    private void PrepareNormalResult(List<RankData> rows)
    {
        if (IsTutorial)
            RaceUtility.Result.ReplaceRetireReasonForTutorial(rows);
        // The lap lists are keyed by start lane, and ToDictionary throws on a repeated key: two
        // runs that aren't ghosts must not share a lane.
        m_normal_result = new RaceResultHUD.SceneArgs
        {
            RaceName = m_record.name,
            ResultList = rows,
            IsTutorial = IsTutorial,
            IsPvEMode = IsForWinners,
            IsLookedAtAgain = RaceType == SceneArgs.Type.REPLAY || m_args.MenuPvpManager?.pvpResultManager?.inRaceSkipFlg == true,
            AnalyzeData = CompareRuns(with_others: true),
            LaneLapList = m_record
                .raceRecordList.Where(static run => !RaceUtility.Result.IsGhostData(run))
                .ToDictionary(static run => run.startLane, run => LapTimes(run, out _)),
            PvpManager = m_args.MenuPvpManager,
            ActivatedAwakeningSkills = m_args.ActivatedAwakeningSkills,
            IsDisplaySoloAnalize = m_args.IsDisplaySoloAnalize,
            CourseIdForBestMachineRegister =
                IsContinuousLimited && World!.ContinuousStageList?.FirstOrDefault()?.course is { } first
                    ? first.courseId
                    : m_record.courseData!.courseId,
            UgcIdForBestMachineRegister = RaceType
                is SceneArgs.Type.UGC_FREE_BATTLE
                    or SceneArgs.Type.UGC_TEST_RUN
                    or SceneArgs.Type.UGC_OWNER_BATTLE
                ? UgcUtility.GetCurrentRaceInfo()?.ugcId ?? 0
                : 0,
            ResultBgmType = m_args.ResultBgmType,
        };
    }

    /// <summary>Neither a borrowed body nor a player's course makes a best machine; a station's race keeps one of its own.</summary>
    private bool isDisableRegisterBestMachine(List<RankData> rows, List<MachineSetting> settings)
    {
        // Rows and settings are matched by index, so both lists must be in the same order when
        // this is called. Without an own row FindIndex gives -1, ElementAtOrDefault gives null,
        // and registering is disabled.
        if (settings.ElementAtOrDefault(rows.FindIndex(static row => row.IsOwn)) is not { } own)
            return true;
        long? body = own.machinePartsSettingList.Find(static setting => setting.positionId == PositionId.BODY)?.parts?.instanceId;
        List<UserRegistedBody> borrowed = m_args.MenuPvpManager?.pvpRaceSelectMachineManager.userRegistedBodyListOthers ?? [];
        // A course with a profile id blocks registering unless PrepareNormalResult has found a UGC
        // id for it. That method must therefore have run before this one.
        return m_args.DisableRegisterBestMachine
            || !string.IsNullOrEmpty(m_record.courseData!.profileId) && m_normal_result!.UgcIdForBestMachineRegister == 0
            || borrowed.Exists(offer => offer.registedBodyItem is { } item && item.instanceItemId == body);
    }

    private void PreparePracticeResult(List<RankData> rows)
    {
        // Takes the last own run, as a practice record can hold several; without one, the first
        // run that isn't a ghost stands in.
        RaceRecord own = m_record.raceRecordList.FindLast(run => !RaceUtility.Result.IsGhostData(run) && IsOwn(run)) ?? FirstRun;
        m_target_lane_no = own.startLane;
        // An old record below 1 means there is none and is shown as -1. Any finished run then is a
        // new record; against an old 61200, a total of 60950 is one, but an equal time isn't.
        m_practice_result = new RacePracticeResultHUD.SceneArgs
        {
            RaceName = m_record.name,
            LapTimes = LapTimes(own, out int total),
            TotalTime = total,
            CurrentCourseRecord = own.oldBestRecordTime < 1 ? -1 : own.oldBestRecordTime,
            IsNewRecord =
                total > 0
                && (own.oldBestRecordTime < 1 || total < own.oldBestRecordTime)
                && RaceType is not (SceneArgs.Type.UGC_FREE_BATTLE or SceneArgs.Type.UGC_TEST_RUN),
            ResultList = rows,
            AnalyzeData = CompareRuns(with_others: false),
            RaceSceneType = RaceType,
            RaceResultAdviceTriggerId = m_args.RaceResultAdviceTriggerId,
            MaxSpeed = m_args.MaxSpeed,
            AverageSpeed = m_args.AverageSpeed,
            ActivatedAwakeningSkills = m_args.ActivatedAwakeningSkills,
            ResultBgmType = m_args.ResultBgmType,
        };
        // Ranked here because the state becomes Received below: RequestResult then returns at its
        // first check and never gets to Receive.
        RaceUtility.Result.RankByTime(rows);
        if (m_args.TestRunResult is { } result && RaceType != SceneArgs.Type.UGC_TEST_RUN)
            RaceUtility.Result.UpdataRaceResult([result], rows);
        m_result_state = ResultState.Received; // nobody is asked
    }

    private void PrepareTeamResult(List<RankData> rows)
    {
        // Needs at least one run that isn't a ghost, as its lane and laps are read without a
        // check.
        RaceRecord own = m_record.raceRecordList.FindLast(static run => !RaceUtility.Result.IsGhostData(run))!;
        m_target_lane_no = own.startLane;
        if (Team is { } team)
            team.SceneObject = m_scene_object; // its last screen has gone
        // The sum of all activations goes to the first row alone, so that row has to be the team's
        // own run.
        if (rows.Count > 0 && m_args.ActivatedAwakeningSkills is { } skills)
            rows[0].AwakeningSkillActvCount = skills.Sum(static skill => skill.count);
        m_team_result = new RaceTeamCourseTimeAttackResultHUD.SceneArgs
        {
            RaceName = m_record.name,
            LapTimeList = LapTimes(own, out int total),
            TotalTime = total,
            LaneNum = m_record.laps,
            IsPostToTeamBSS = RaceType != SceneArgs.Type.TEAM_BATTLE,
            OnClickedButtonRaceResultPostToTeamBBS = Team is null ? null : PostToTeam,
            ResultList = rows,
            AnalyzeData = CompareRuns(with_others: false),
            MaxSpeed = m_args.MaxSpeed,
            AverageSpeed = m_args.AverageSpeed,
            ActivatedAwakeningSkills = m_args.ActivatedAwakeningSkills ?? [],
            ResultBgmType = m_args.ResultBgmType,
        };
    }

    /// <summary>Milliseconds of every lap; -1 for those, and for the whole, that weren't finished.</summary>
    private List<long> LapTimes(RaceRecord run, out int total)
    {
        // Each lap ends at a multiple of the piece count, which must be above 0 for the loop to
        // advance. With 10 pieces, 3 laps and passage times of 20000 at index 10 and 41000 at
        // index 20, a run that stops there gives 20000, 21000, -1 and a total of -1. If index 30
        // holds 63000, the third lap is 22000 and the total 63000.
        var laps = new List<long>();
        int before = 0,
            pieces = PieceCount;
        for (int i = pieces; i < run.sectionRecordList.Count && !RaceUtility.IsCourseOut(run.sectionRecordList[i].status); i += pieces)
        {
            laps.Add(run.sectionRecordList[i].passageTime - before);
            before = run.sectionRecordList[i].passageTime;
        }
        total = laps.Count >= m_record.laps ? before : -1;
        while (laps.Count < m_record.laps)
            laps.Add(-1);
        return laps;
    }

    /// <summary>The own run beside its last one and, if wanted, beside the others.</summary>
    private CourseSpeedMap CompareRuns(bool with_others)
    {
        int pieces = PieceCount;
        var map = new CourseSpeedMap(pieces);
        foreach (RaceRecord run in m_record.raceRecordList)
        {
            bool is_own = IsOwn(run),
                is_ghost = RaceUtility.Result.IsGhostData(run);
            if (!is_own && !with_others)
                continue;
            var line = new SpeedMapData { StartLane = run.startLane };
            // An own ghost is given the player's present lane here, whatever lane it ran in, while
            // StartLane keeps the recorded one.
            line.SetData(pieces, (byte)(is_own ? OwnLane : run.startLane), run.name, run.sectionRecordList);
            // The own current run becomes the base line that the others are compared with; own
            // ghosts and other racers are registered beside it.
            if (is_own && !is_ghost)
                map.SetBaseRecordData(line);
            else
                map.Register(line);
        }
        map.ReplaceBaseRacerName(RaceUtility.GetTextData("TEXT_ID_RACE_THIS_TIME"), RaceUtility.GetTextData("TEXT_ID_RACE_LAST_TIME"));
        return map;
    }

    /// <summary>The player's reaction to the start signal, in milliseconds, belongs to the own times.</summary>
    private void AddReaction(int reaction)
    {
        // Each further call would add the reaction again, so this may run only once per race.
        if (reaction == 0)
            return;
        foreach (RankData row in ResultRows)
            if (row.IsOwn && row.ResultRank != RankData.Rank.Retire)
                row.ResultTime += reaction;
        // Works on a copy, so the times in the scene's arguments stay as they were.
        List<AwakeningSkillActivation> skills = m_args.ActivatedAwakeningSkills.DeepClone() ?? [];
        skills.ForEach(skill => skill.time += reaction);
        if (m_normal_result is { } normal)
        {
            normal.ActivatedAwakeningSkills = skills;
            // A time that isn't positive moves away from zero and keeps its sign: with a reaction
            // of 250, 61000 becomes 61250 and -61000 becomes -61250.
            if (normal.AnalyzeData?.BaseData is { } own)
                own.RaceTime += own.RaceTime > 0 ? reaction : -reaction;
            AddToFirstLap(normal.LaneLapList?.GetValueOrDefault(m_target_lane_no));
        }
        else if (m_team_result is { } team)
        {
            team.ActivatedAwakeningSkills = skills;
            if (team.TotalTime > 0)
            {
                // The distance stays the same while the time grows, so the average falls in
                // proportion: 60000 plus 300 turns a speed of 50 into about 49.75. The old total
                // has to be read before it is changed.
                long ran = team.TotalTime;
                team.TotalTime += reaction;
                team.AverageSpeed *= (float)ran / team.TotalTime;
            }
            AddToFirstLap(team.LapTimeList);
        }

        // The timeline gets its own copy without ghosts, so m_record keeps the times as they were
        // recorded. Every passage in the target lane moves by the same amount, since all are
        // counted from the start.
        RaceResultRecord told = m_record.DeepClone()!;
        told.raceRecordList.RemoveAll(RaceUtility.Result.IsGhostData);
        foreach (RaceRecord run in told.raceRecordList)
            if (run.startLane == m_target_lane_no)
                run.sectionRecordList.ForEach(passing => passing.passageTime += reaction);
        m_race_manager.GetLiveSequencer()?.ReplaceEventTimeline(told);

        // Later laps are differences between passages and don't change: 20000, 21000 with a
        // reaction of 250 gives 20250, 21000. A first lap of -1 wasn't finished and stays -1.
        void AddToFirstLap(List<long>? laps)
        {
            if (laps is { Count: > 0 } && laps[0] >= 0)
                laps[0] += reaction;
        }
    }
}
