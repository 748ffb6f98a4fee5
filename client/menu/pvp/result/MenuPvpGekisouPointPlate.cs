/*
 * Builds the chains that bring in a plate with one reason for speed points and take it away again.
 * CreateChainShow switches the plate on, slides it in and counts up its points; CreateChainHide
 * moves the animated part to the height of the end position and switches the plate off. The hiding
 * chain starts from wherever that part stands, so it is meant to be played after the showing one.
 */
namespace Tavrin.Client.Menu;

/// <summary>A reason for speed points that counts them up, and then goes where the total stands.</summary>
public sealed class MenuPvpGekisouPointPlate : Component
{
    private const float COUNT_SECONDS = 0.5f,
        PAUSE_SECONDS = 0.2f,
        MOVE_SECONDS = 0.5f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_point = null!;

    [SceneData]
    private Animator m_text_point_animator = null!;

    [SceneData]
    private RectTransform m_plate_end_position = null!;

    public static MenuPvpGekisouPointPlate? Instantiate(Transform? parent) =>
        Widget.Make<MenuPvpGekisouPointPlate>("Menu/Pvp/MenuPvpGekisouPointPlate", parent);

    public Chain CreateChainShow(string name, int points)
    {
        // The number and its animation run together as a single step of the sequence below.
        var counts = new ChainParallel();
        counts
            .Add(MenuPvpDialog.CountUp(COUNT_SECONDS, from: 0, points, SetPoint))
            .Add(new ChainAnimator(m_text_point_animator, "RunFastPointBonusGetAnimation"));
        return new ChainSequence()
            .Add(
                new ChainAction(() =>
                {
                    // Name and zero are set before the slide, so that a plate in use again does
                    // not come in with its former number.
                    GameObject.SetActive(true);
                    m_text_name.Text = TextTable.GetText(name);
                    SetPoint(0);
                })
            )
            .Add(new ChainAnimator(m_animator, "RunFastPointBonusAnimation"))
            .Add(counts)
            .Add(new ChainWaitSecond(PAUSE_SECONDS));
    }

    public Chain CreateChainHide()
    {
        double begun = 0;
        float from = 0;
        var step = new ChainWork();
        // Time and height are taken when the step starts, since the plate may have moved after the
        // chain was built.
        step.onStart = () => (begun, from) = (App.Current.Clock.UnscaledTime, m_animator.Transform.Position.Y);
        step.onUpdate = () =>
        {
            float share = Math.Min(1, (float)(App.Current.Clock.UnscaledTime - begun) / MOVE_SECONDS);
            // Halfway after 0.25 of the 0.5 seconds. The target is read anew at each update, so
            // the plate still arrives if the end position shifts meanwhile.
            SetAnimY(float.Lerp(from, m_plate_end_position.Position.Y, share));
            if (share >= 1)
                step.Finish();
        };
        return new ChainSequence().Add(step).Add(new ChainAction(() => GameObject.SetActive(false)));
    }

    public void SetPoint(int points) => m_text_point.Text = points.ToCommaString();

    /// <summary>
    /// Replaces the height only; X and Z keep their present values, so the plate moves straight up
    /// or down.
    /// </summary>
    public void SetAnimY(float y) => m_animator.Transform.Position = m_animator.Transform.Position with { Y = y };
}
