/*
 * Announces new records one after another, then shows the team ranking if the player has climbed
 * in it. OnInitialized builds its own SceneArgs from those given, hooks the scene's events and
 * starts the Announce routine. Announce plays one animation for each record flag that is set and
 * asks IsRankingUp whether to open the ranking list or close the scene.
 */
using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>A personal best, a course record or both across the whole screen; then the step up in the team's ranking.</summary>
[SceneBehaviour]
public sealed partial class RaceResultNewRecordDialog : Component
{
    [SceneData]
    private Animator m_animator = null!;
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        SceneArgs given = args.Length > 0 && args[0] is SceneArgs known ? known : new SceneArgs();
        // A before and an after list are both needed to compare places. With only one of them,
        // both team lists are dropped and the battle lists are used, so the two kinds never mix.
        bool has_team = given.BeforeTeamRankingList is not null && given.AfterTeamRankingList is not null;
        m_args = new SceneArgs
        {
            NewRecordType = given.NewRecordType,
            IsOfSeason = given.IsOfSeason,
            RaceName = given.RaceName,
            MenuTeamManager = given.MenuTeamManager,
            OnFinished = given.OnFinished,
            BeforeTeamRankingList = has_team ? given.BeforeTeamRankingList.DeepClone() : null,
            AfterTeamRankingList = has_team ? given.AfterTeamRankingList.DeepClone() : null,
            BeforeTeamBattleHijackResultRankingList = has_team ? null : given.BeforeTeamBattleHijackResultRankingList.DeepClone(),
            AfterTeamBattleHijackResultRankingList = has_team ? null : given.AfterTeamBattleHijackResultRankingList.DeepClone(),
        };
        scene.OnFront.AddListener(() => m_args.MenuTeamManager?.ActiveTeamCourseRankingListDialog());
        scene.OnFinished.AddListener(_ => m_args.OnFinished?.Invoke());
        StartRoutine(Announce());
    }

    private IEnumerator Announce()
    {
        // Handle of the fanfare started last; -1 until there is one.
        int fanfare = -1;
        foreach (
            (NewRecordType type, string state, int jingle) in ((NewRecordType, string, int)[])
                [
                    (NewRecordType.MyBestRecord, m_args.IsOfSeason ? "SeasonBest" : "RaceResultRankMyBest", OutGame_SE.Race_UI_Result_1st),
                    (NewRecordType.CourseRecord, "RaceResultRankCourseRecord", OutGame_SE.Race_UI_Result_2nd),
                ]
        )
        {
            // With both flags set, the personal best comes first and the course record second.
            if ((m_args.NewRecordType & type) == 0)
                continue;
            m_animator.Speed = 0; // its first picture stands for a moment
            m_animator.PlayNow(state);
            // Two frames pass with the animator at speed 0; then the same state is started again
            // at normal speed.
            yield return null;
            yield return null;
            if (!SoundStock.IsPlayingMenuSE(fanfare)) // it is longer than a band stands
                fanfare = SoundUtility.PlayJingle(Jingle.Jingle_Break_Personal_Record);
            SoundUtility.PlayMenuSE(jingle);
            m_animator.Speed = 1;
            m_animator.PlayNow(state);
            while (!m_animator.HasEnded())
                yield return null;
        }
        // Without a team manager or a better place there is nothing to show, and the scene closes
        // at once.
        if (m_args.MenuTeamManager is { } team && IsRankingUp(m_args, out int new_rank, out int old_rank))
        {
            m_animator.PlayNow("Ranking");
            team.TeamCourseRankingList = m_args.AfterTeamRankingList;
            team.TeamBattleHijackRaceResultRankingList = m_args.AfterTeamBattleHijackResultRankingList;
            // CloseSelfScene is handed over as a callback, because the scene has to stay while the
            // ranking is open. The last argument is true when the places come from a battle.
            team.OpenTeamCourseRankingList(
                m_args.RaceName,
                m_scene_object.CloseSelfScene,
                new_rank,
                old_rank,
                m_args.AfterTeamBattleHijackResultRankingList is not null
            );
        }
        else
            m_scene_object.CloseSelfScene();
    }

    /// <summary>The own place is new or better than before.</summary>
    internal static bool IsRankingUp(SceneArgs args, out int new_rank, out int old_rank)
    {
        (new_rank, old_rank) = args is { BeforeTeamRankingList: { } before, AfterTeamRankingList: { } after }
            ? (after.Find(static row => row.isMine)?.rank ?? 0, before.Find(static row => row.isMine)?.rank ?? 0)
            : (
                args.AfterTeamBattleHijackResultRankingList?.Find(static row => row.isMine)?.rank ?? 0,
                args.BeforeTeamBattleHijackResultRankingList?.Find(static row => row.isMine)?.rank ?? 0
            );
        // A rank of 0 means that no own row was found. From 5 to 3 is a rise, and so is 0 to 7 as
        // a first entry; 3 to 3 is not, nor is having no row afterwards.
        return new_rank > 0 && (old_rank == 0 || old_rank > 0 && new_rank < old_rank);
    }
}
