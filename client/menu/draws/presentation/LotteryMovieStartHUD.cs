using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>The machines wait; a tap sends them off.</summary>
[SceneBehaviour]
public sealed class LotteryMovieStartHUD : Component
{
    public sealed record SceneArgs(GameObject? HUDObject, byte StartID, Action? OnFinished);

    private const string ANIM_STATE_IN_01 = "000_Tap1_In",
        ANIM_STATE_IN_02 = "000_Tap2_In",
        ANIM_STATE_LOOP = "000_Loop",
        ANIM_STATE_LOOP2 = "000_Loop2",
        ANIM_STATE_OUT = "000_Out",
        ANIM_STATE_START_01 = "000_Start1",
        ANIM_STATE_START_02 = "000_Start2",
        SHEET = "BBSE";

    [SceneData]
    private RectTransform m_parent_transform = null!;
    private SceneObject m_scene_object = null!;
    private Animator? m_animator;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_object, object?[] args)
    {
        m_scene_object = scene_object;
        SceneArgs given = args.FirstOrDefault() as SceneArgs ?? new SceneArgs(HUDObject: null, 0, OnFinished: null);
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Gasha_Start);
        if (given.HUDObject.IsAlive())
            m_animator = Instantiate(given.HUDObject, m_parent_transform).GetComponentInChildren<Animator>(includeInactive: true);
        StartRoutine(update_WaitTouch(given.StartID == 1, given.OnFinished));
    }

    private bool IsIn(params string[] states) => !m_animator.IsAlive() || states.Contains(m_animator.GetState(0).Name);

    private bool HasEnded => !m_animator.IsAlive() || m_animator.GetState(0).NormalizedTime > 1;

    private void Play(string state)
    {
        if (!m_animator.IsAlive())
            return;
        m_animator.Play(state, 0);
        m_animator.Advance(0);
    }

    private IEnumerator update_WaitTouch(bool is_premier, Action? on_finished)
    {
        while (m_animator.IsAlive() && !m_animator.IsActiveAndEnabled)
            yield return null;
        Play(is_premier ? ANIM_STATE_IN_02 : ANIM_STATE_IN_01);
        SoundUtility.PlayMenuSE(SHEET, Machine_SE.Gasha_Cutin_SPEED_CHARENGE);
        while (!IsIn(ANIM_STATE_LOOP, ANIM_STATE_LOOP2))
            yield return null;
        while (!CommonInput.IsPull(0) && !App.Current.Input.IsBackReleased)
            yield return null;
        ButtonExEscManager.NotifyExecuteESC();
        Play(ANIM_STATE_OUT);
        yield return null;
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Stop);
        SoundUtility.PlayMenuSE(SHEET, is_premier ? Machine_SE.Gasha_Race_Start_Premier : Machine_SE.Gasha_Race_Start_Normal);
        while (!HasEnded)
            yield return null;
        Play(is_premier ? ANIM_STATE_START_02 : ANIM_STATE_START_01);
        do yield return null;
        while (!HasEnded);
        on_finished?.Invoke();
        yield return null;
        m_scene_object.CloseSelfScene();
    }
}
