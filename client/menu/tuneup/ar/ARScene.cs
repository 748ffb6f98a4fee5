using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>Would stand the machine on a real table. A desktop has no service that finds one, so the player is told and led back to the preview.</summary>
[SceneBehaviour]
public sealed class ARScene : Component
{
    /// <summary>The screen that the player comes from.</summary>
    public enum OpenType { TuneUpTop, DressUpTop, LaboTop, LaboResult, VisualBody, Num, Invalid }

    private SceneObject m_scene_object = null!;
    private OpenType m_open_type = OpenType.Invalid;
    private object? m_param_object;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg is [_, OpenType open_type, var param, ..]) (m_open_type, m_param_object) = (open_type, param);
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_AR_DEVICE_NOT_SUPPORTED", changeScene);
    }

    private void changeScene()
    {
        switch (m_open_type)
        {
            case OpenType.TuneUpTop: MenuTuneUpSetting.ChangeScene(m_param_object as MenuPitboxManager, flag_preview: true); break;
            case OpenType.DressUpTop: MenuDressUpTop.ChangeScene(m_param_object as MenuPitboxManager, null, 0, true); break;
            case OpenType.LaboTop: m_scene_object.ChangeScene(SceneID.LaboTop, m_param_object); break;
            case OpenType.LaboResult: m_scene_object.ChangeScene(SceneID.LaboResult, m_param_object); break;
            case OpenType.VisualBody when m_param_object is VisualBodyManager look:
                look.SetBackFromAR(true);
                MenuVisualBody.ChangeScene(look.pitboxManager, MenuVisualBody.BackMode.None, look);
                break;
            default: PitBoxScene.ChangeScene(null); break;
        }
    }
}
