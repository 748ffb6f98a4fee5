/*
 * Plays the analysing animation with its sound and then moves on to the result screen, passing
 * along the arguments it was opened with. One coroutine, Play, drives it: it loads the pictures,
 * starts the sound and waits until the end animation is over or the player skips it. The id of the
 * running sound is shared state, cleared by StopSound, so the sound can be stopped from several
 * places.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>The instruments at work on the machine, between a diagnosis and its result. A tap skips it.</summary>
[SceneBehaviour]
public sealed class MenuLaboAnalyseScene : Component
{
    private const string IGNORE_STATE_NAME = "New State",
        CIRCLE_IMAGE_PATH = "Assets/Data/Bundle/xxxxx/Menu/Labo/Texture",
        CIRCLE_IMAGE_FORMAT = "LaboAnalyse_Circle{0}.png";

    /// <summary>It waits while the instruments work, then plays the end.</summary>
    private const int END_LAYER = 1;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RenderTextureController m_monitor = null!;

    [SceneData]
    private Image m_image_bg = null!;

    [SceneData]
    private Image[] m_image_circles = [];

    /// <summary>
    /// Below zero while there is no sound to stop.
    /// </summary>
    private int m_playback_id = -1;
    /// <summary>
    /// Set once a press has begun on this screen; only then does a release count as a tap.
    /// </summary>
    private bool m_is_pressed;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg) =>
        StartRoutine(Play(scene_obj, arg.FirstOrDefault() as MenuLaboResultScene.SceneArgs));

    protected override void OnDestroyed() => StopSound();

    /// <summary>Without arguments the result screen tells the player.</summary>
    private IEnumerator Play(SceneObject scene, MenuLaboResultScene.SceneArgs? args)
    {
        yield return null;
        if (args is not null)
        {
            LaboRoom.RequestLaboBG(scene, m_image_bg);
            // File names count from 1: index 0 loads LaboAnalyse_Circle1.png. The loads run beside
            // the animation, which doesn't wait for them.
            for (int i = 0; i < m_image_circles.Length; i++)
                StartRoutine(
                    MenuUtility.LoadAssetBundleSprite(
                        scene,
                        m_image_circles[i],
                        CIRCLE_IMAGE_PATH,
                        string.Format(CIRCLE_IMAGE_FORMAT, i + 1)
                    )
                );
            m_monitor.SetTargetCamera(ModelMachine.GetFacade()?.Camera);
            m_playback_id = SoundUtility.PlayMenuSE(OutGame_SE.Machine_Check_Demo);
            yield return update_WaitEndAnimation();
        }
        StopSound();
        // Null arguments are passed on too; the result screen refuses them and gives up with an
        // error message.
        scene.ChangeScene(SceneID.LaboResult, [args]);
    }

    private IEnumerator update_WaitEndAnimation()
    {
        for (bool is_complete = false; !checkSkipAnalyse(); )
        {
            yield return null;
            AnimatorStateInfo state = m_animator.GetState(END_LAYER);
            // Still the waiting state, so the end hasn't begun. The loop condition runs again on
            // continue, so a skip works here as well.
            if (state.IsName(IGNORE_STATE_NAME))
                continue;
            if (!is_complete)
                playCompleteSE();
            // Keeps the completion sound to one playing, though this point is reached in each
            // frame of the end animation.
            is_complete = true;
            if (state.NormalizedTime >= 1)
                yield break;
        }
    }

    /// <summary>Escape, or a whole tap; the finger that has confirmed the diagnosis doesn't count.</summary>
    private bool checkSkipAnalyse()
    {
        if (App.Current.Input.IsBackReleased)
        {
            ButtonExEscManager.NotifyExecuteESC();
            return true;
        }
        if (m_is_pressed)
            return CommonInput.IsPull();
        m_is_pressed = CommonInput.IsPush();
        return false;
    }

    private void playCompleteSE()
    {
        StopSound();
        // Its id isn't kept, so StopSound leaves it playing when the scene changes.
        SoundUtility.PlayMenuSE(OutGame_SE.Machine_Check_Complete);
    }

    private void StopSound()
    {
        if (m_playback_id >= 0)
            SoundUtility.StopMenuSE(m_playback_id, immediately: false);
        // Makes a second call harmless: Play stops the sound at its end, and OnDestroyed calls
        // this again.
        m_playback_id = -1;
    }
}
