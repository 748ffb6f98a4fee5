/*
 * Shows one stage of a series: its number, course, picture, rank or medal, time or reason for
 * retiring, and battery. Instantiate makes the plate with its replay key locked and fills it
 * through ChangeInfo, which can be called again whenever the stage's data changes. A plate that
 * has waited for its result is covered until StartResultAnimation plays; one that never waited is
 * shown open from the start.
 */
using System.Globalization;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>One stage on the board of a series. A result that the player has waited for stays covered until its turn comes.</summary>
public sealed class MenuWorldContinuousLimitedResultPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/World/WorldContinuousLimitedResultPlate";

    private const int LAST_MEDAL = 3;

    /// <param name="ResultAdviceTriggerId">Why the machine has retired; 0 when it hasn't.</param>
    /// <param name="Battery">At the start, in hundredths of a per cent; -1 = not shown.</param>
    /// <param name="FlagWait">The stage is still being run.</param>
    public sealed record Arg(
        int RaceNo,
        string CourseName,
        int Rank,
        int Time,
        int ResultAdviceTriggerId,
        int Battery,
        Sprite? ImageCourse,
        Action<int>? OnButton,
        bool FlagWait,
        RectTransform? Parent
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_race_no = null!,
        m_text_course_name = null!,
        m_text_rank = null!,
        m_text_time = null!,
        m_text_retire = null!,
        m_text_battery = null!;

    [SceneData]
    private Image m_image_course = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private ButtonEx m_button_replay = null!;

    private Arg? m_arg;
    private bool m_is_covered;

    public bool FlagWait => m_arg?.FlagWait ?? false;

    public static MenuWorldContinuousLimitedResultPlate? Instantiate(Arg arg)
    {
        MenuWorldContinuousLimitedResultPlate? made = Widget.Make<MenuWorldContinuousLimitedResultPlate>(TEMPLATE_PATH, arg.Parent);
        made?.SetButtonInteractable(false);
        made?.ChangeInfo(arg);
        return made;
    }

    public void ChangeInfo(Arg arg)
    {
        // This has to come before m_arg is replaced, because FlagWait reads the old argument. It
        // is false on a new plate, so one that is made with its result stays silent, while one
        // that is made waiting plays the start sound.
        if (arg.FlagWait != FlagWait)
            SoundUtility.PlayMenuSE(arg.FlagWait ? OutGame_SE.Race_UI_AnaStart : OutGame_SE.Race_UI_AnaGoal);
        m_arg = arg;
        // The flag is only ever added here: when the result arrives FlagWait turns false, but the
        // cover has to stay.
        m_is_covered |= arg.FlagWait;
        m_animator.SetBool("FlagWait", arg.FlagWait);
        if (!m_is_covered)
            m_animator.Play("WorldContinuousLimitedResultPlate_Off");

        // Rank 2 gives image 2 and no text, rank 5 gives image 0 and "5". A retired machine or a
        // rank below 1 gives image 0 and "--".
        bool has_retired = arg.ResultAdviceTriggerId >= 1,
            has_medal = !has_retired && arg.Rank is >= 1 and <= LAST_MEDAL;
        m_text_race_no.Text = TextTable.GetText("TEXT_ID_RACE_NO", arg.RaceNo);
        m_text_course_name.Text = arg.CourseName;
        m_image_rank.Index = has_medal ? arg.Rank : 0;
        m_text_rank.ShowText(
            has_medal ? ""
            : has_retired || arg.Rank < 1 ? "--"
            : arg.Rank.ToCommaString()
        );
        m_text_time.ShowText(has_retired ? "" : RaceUtility.RaceTimeToString(arg.Time));
        m_text_retire.ShowText(has_retired ? RaceUtility.GetTextDataForRetire(arg.ResultAdviceTriggerId) : "");
        // 7550 becomes "75.50%". For -1 a text is written too, but its parent object is hidden on
        // the next line.
        m_text_battery.Text = string.Format(CultureInfo.InvariantCulture, "{0:F2}%", arg.Battery / 100.0);
        m_text_battery.Transform.Parent!.GameObject.SetActive(arg.Battery >= 0);
        SetSprite(arg.ImageCourse);
    }

    public void SetSprite(Sprite? sprite)
    {
        m_image_course.Sprite = sprite;
        m_image_course.GameObject.SetActive(sprite is not null);
    }

    public void SetButtonInteractable(bool is_interactable) => m_button_replay.IsInteractable = is_interactable;

    public void StartResultAnimation(Action? on_finished)
    {
        // The board waits for each plate in turn, so the callback has to come even when there is
        // nothing to uncover.
        if (!m_is_covered)
            on_finished?.Invoke();
        else
            MenuUtility.WaitAnimation(m_animator, "WorldContinuousLimitedResultPlate_Out2", layer_index: 0, on_finished, flag_start: true);
        // Cleared at once, so a second call goes straight to its callback and a later ChangeInfo
        // shows the plate open.
        m_is_covered = false;
    }

    public void OnClickedButton() => m_arg?.OnButton?.Invoke(m_arg.RaceNo);
}
