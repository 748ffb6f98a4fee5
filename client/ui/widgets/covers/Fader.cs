/*
 * Makes a covering widget from a template and drives its FadeController through an opening and a
 * closing fade. Instantiate stores the Arg that both fades read, so OpenFader and CloseFader do
 * nothing on a fader made any other way. After CloseFader has run to its end the object destroys
 * itself.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Covers the screen with a colour, gives it free again and goes.</summary>
public sealed class Fader : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/Fader";
    public const float DefaultFadeTime = 0.2f;

    public sealed class Arg(Color color, float time = DefaultFadeTime, RectTransform? parent = null)
    {
        public Color Color { get; set; } = color;
        public float Time { get; set; } = time;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private FadeController m_controller = null!;
    private Arg? m_arg;

    public static Fader? Instantiate(Arg arg)
    {
        Fader? made = Widget.Make<Fader>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        // An explicit parent wins; otherwise the dialog root is used, but only while the Resident
        // scene object exists. With neither, the widget stays where Make put it.
        if (arg.Parent != null)
            made.Transform.SetParent(arg.Parent);
        else if (SceneStock.GetSceneObject(SceneID.Resident) is not null && DialogRoot.GetInstance is { } root)
        {
            made.Transform.SetParent(root.Transform);
            made.Transform.LocalPosition = Vector3.Zero;
            made.Transform.LocalScale = Vector3.One;
        }
        if (made.RectTransform is { } node)
        {
            node.OffsetMin = Vector2.Zero;
            node.OffsetMax = Vector2.Zero;
        }
        return made;
    }

    public void OpenFader(Action? on_opened)
    {
        if (m_arg is not { } arg)
            return;
        // Assigned, not added: the callback of an earlier fade must not run again at the end of
        // this one.
        m_controller.OnEndFade = _ => on_opened.SafeInvoke();
        // Only the alpha moves, from 0 to that of the given colour, so no other hue shows on the
        // way.
        m_controller.StartFade(arg.Color.WithAlpha(0), arg.Color, arg.Time);
    }

    public void CloseFader(Action? on_closed)
    {
        if (m_arg is not { } arg)
            return;
        m_controller.OnEndFade = _ =>
        {
            on_closed.SafeInvoke();
            Destroy(GameObject);
        };
        // Starts from the colour shown now, so closing in the middle of the opening goes on
        // without a jump.
        m_controller.StartFade(arg.Color.WithAlpha(0), arg.Time);
    }

    /// <summary>
    /// Takes effect with the next OpenFader or CloseFader; a fade under way keeps its values.
    /// </summary>
    public void ChangeInfo(Color color, float time)
    {
        if (m_arg is not null)
        {
            m_arg.Color = color;
            m_arg.Time = time;
        }
    }
}
