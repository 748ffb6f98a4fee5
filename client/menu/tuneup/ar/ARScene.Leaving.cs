/*
 * Takes over the garage's machine for the AR view and gives it back when the player leaves.
 * TakeMachine notes whether the model's camera was on and the model's local pose before the scene
 * moves anything; OnFinished puts both back. Leave runs changeScene, behind the fader where there
 * is one, and that calls OnFinished before it opens the screen chosen by m_open_type. OnDestroyed
 * calls OnFinished too, for exits that don't come through Leave.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

// The garage's machine is borrowed: it goes back to its place, and its camera on again, before the next screen takes it.
public sealed partial class ARScene
{
    private Camera? m_model_camera;
    private bool m_backup_model_camera_enabled,
        m_is_leaving;
    private (Vector3 position, Quaternion rotation)? m_prev_machine;

    /// <summary>The room's camera draws the picture, not the garage's.</summary>
    private void TakeMachine()
    {
        m_model_camera = m_model_machine.OrNull()?.Camera;
        if (m_model_camera.IsAlive())
        {
            m_backup_model_camera_enabled = m_model_camera.Enabled;
            m_model_camera.Enabled = false;
        }
        if (Model is { } model)
            m_prev_machine = (model.Transform.LocalPosition, model.Transform.LocalRotation);
    }

    private void OnFinished()
    {
        // The camera is handled ahead of the state check below and its field is then emptied, so a
        // second call leaves it alone.
        if (m_model_camera.IsAlive())
        {
            m_model_camera.Enabled = m_backup_model_camera_enabled;
            m_model_camera.GameObject.SetActive(false); // on until a view shows it, it would draw over the screen
        }
        m_model_camera = null;
        // Invalid also marks the machine as given back. Both changeScene and a later OnDestroyed
        // come here, and only the first may write the pose, since the next screen may have moved
        // the model by then.
        if (Model is not { } model || m_state_type == StateType.Invalid)
            return;
        m_state_type = StateType.Invalid;
        model.GameObject.SetActive(true);
        (Vector3 position, Quaternion rotation) = m_prev_machine ?? (Vector3.Zero, Quaternion.Identity);
        model.Transform.LocalPosition = position;
        model.Transform.LocalRotation = rotation;
        model.Transform.LocalScale = Vector3.One;
    }

    protected override void OnDestroyed() => OnFinished();

    private MenuPitboxManager? Manager =>
        m_param_object switch
        {
            MenuLaboTopScene.SceneArgs top => top.PitboxManager,
            MenuLaboResultScene.SceneArgs result => result.PitboxManager,
            VisualBodyManager look => look.pitboxManager,
            _ => m_param_object as MenuPitboxManager,
        };

    /// <summary>The player comes from the full view. The screen stays covered until that stands again.</summary>
    private void Leave()
    {
        if (m_is_leaving)
            return;
        m_is_leaving = true;
        // Only a true from OpenFader leaves the change to the callback. Without a manager the
        // result is null, which isn't true either, so the change happens at once.
        if (Manager?.OpenFader(changeScene) != true)
            changeScene();
    }

    private void changeScene()
    {
        OnFinished();
        switch (m_open_type)
        {
            case OpenType.TuneUpTop:
                MenuTuneUpSetting.ChangeScene(m_param_object as MenuPitboxManager, flag_preview: true);
                break;
            case OpenType.DressUpTop:
                MenuDressUpTop.ChangeScene(m_param_object as MenuPitboxManager, dress_up_list: null, 0, flag_preview: true);
                break;
            case OpenType.LaboTop:
                m_scene_object.ChangeScene(SceneID.LaboTop, m_param_object);
                break;
            case OpenType.LaboResult:
                m_scene_object.ChangeScene(SceneID.LaboResult, m_param_object);
                break;
            // A param of another type fails this guard and ends in the default branch, at the pit
            // box.
            case OpenType.VisualBody when m_param_object is VisualBodyManager look:
                look.SetBackFromAR(true);
                MenuVisualBody.ChangeScene(look.pitboxManager, MenuVisualBody.BackMode.None, look);
                break;
            default:
                PitBoxScene.ChangeScene();
                break;
        }
    }
}
