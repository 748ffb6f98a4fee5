using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Client.Shell;

/// <summary>A small ring where a finger comes down, also while the cover blocks.</summary>
public sealed class TouchEffect : Component
{
    [SceneData] private RectTransform m_touch_particle = null!;
    [SceneData] private Animator? m_animator;

    public bool IsEnable { get; set; } = true;

    protected override void OnCreated() => ForceStop();

    protected override void OnUpdate()
    {
        if (!IsEnable || !CommonInput.GetPushPositionIgnoreEnable(out Vector3 position)) return;
        Rect area = RectTransform!.Rect;
        var share = new Vector2(position.X / App.Current.Window.Width, position.Y / App.Current.Window.Height);
        m_touch_particle.LocalPosition = new Vector3(area.Min + area.Size * share, 0);
        m_touch_particle.GameObject.SetActive(true);
        if (m_animator != null) m_animator!.Play("CM_Touch", 0, 0);
    }

    public void ForceStop() => m_touch_particle.GameObject.SetActive(false);
}
