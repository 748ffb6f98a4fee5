/*
 * Draws one mesh across a camera's whole picture with a command list that hangs on that camera
 * after the transparent things. Enabling records the list and attaches it, and disabling detaches
 * it. The object to show comes from a callback, which a subclass sets with setCallback or a caller
 * swaps with ResetEffect.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Draws one flat mesh over everything that its camera sees.</summary>
public class CameraEffectComponent : Component
{
    private const CameraMoment BUFFER_EVENT = CameraMoment.AfterTransparent;
    private GameObject? m_effect_object;
    private CommandList? m_effect_commandbuffer;
    private Func<GameObject?>? m_on_get_effect_object;

    protected void setCallback(Func<GameObject?>? callback) => m_on_get_effect_object = callback;

    public void ResetEffect(Func<GameObject?>? get_effect_object)
    {
        // Detached before anything changes, so that OnEnabled below doesn't attach the same list a
        // second time.
        OnDisabled();
        (m_effect_object, m_on_get_effect_object) = (null, get_effect_object);
        m_effect_commandbuffer?.Clear();
        if (Enabled) OnEnabled();
    }

    protected override void OnEnabled()
    {
        if (setupBuffer()) GetComponent<Camera>()!.AddCommands(BUFFER_EVENT, m_effect_commandbuffer!);
    }

    protected override void OnDisabled()
    {
        if (m_effect_commandbuffer is not null) GetComponent<Camera>()?.RemoveCommands(BUFFER_EVENT, m_effect_commandbuffer);
    }

    protected override void OnDestroyed()
    {
        m_effect_commandbuffer?.Dispose();
        m_effect_object = null;
    }

    private bool setupBuffer()
    {
        // The callback's object is kept for later. If it gives null, the field stays empty and the
        // next enabling asks again.
        if (GetComponent<Camera>() is null || (m_effect_object ??= m_on_get_effect_object?.Invoke()) is not { } shown) return false;
        if (shown.GetComponent<MeshRenderer>()?.Material is not { } material || shown.GetComponent<MeshFilter>()?.Mesh is not { } mesh) return false;
        m_effect_commandbuffer ??= new CommandList("overlay");
        m_effect_commandbuffer.Clear();
        m_effect_commandbuffer.SetTarget(DrawTarget.Camera);
        // Doubling takes a mesh that spans -0.5 to 0.5 to -1 to 1, the full range of this
        // projection.
        m_effect_commandbuffer.SetView(Matrix4x4.CreateScale(2, 2, 1), Matrix4x4.CreateOrthographicOffCenterLeftHanded(-1, 1, -1, 1, 0, 1));
        (float width, float height) = (App.Current.Window.Width, App.Current.Window.Height);
        // Stretches the shorter side so that the mesh keeps its proportions and still covers the
        // longer one. At 1920 x 1080, y grows by 1.78 and runs over the top and bottom.
        m_effect_commandbuffer!.DrawMesh(mesh, Matrix4x4.CreateScale(width > height ? new Vector3(1, width / height, 1) : new Vector3(height / width, 1, 1)), material);
        return true;
    }
}

/// <summary>Speed lines that run towards the middle.</summary>
public sealed class IntensiveLineComponent : CameraEffectComponent
{
    private const string EFFECT_PATH = "Race/Common/Prefabs/fx_circlelines";
    protected override void OnCreated() => setCallback(static () => App.Current.Assets.TryLoad<GameObject>(EFFECT_PATH));
}
