/*
 * Runs the tutorial steps that take place on this screen. setupTutorial first deals with two
 * lessons that need special care, then lets MenuTutorialManager report the step's button, which
 * getButtonObject turns into the object the arrow points at. The arrow gets setupTutorial as its
 * callback, so the same path serves the next step.
 */
namespace Tavrin.Client.Menu;

public sealed partial class MenuTuneUpSetting
{
    private const int LESSON_SCROLL = 4002500,
        LESSON_FOR_RACE = 4002600,
        BUTTON_POSITION = 90000,
        BUTTON_DETAIL = 80020,
        BUTTON_SAVE = 80010;

    private void setupTutorial()
    {
        var lessons = MenuTutorialManager.GetInstance();
        // The position goes to the view and to m_manager.ScrollPos alike, so that both agree.
        if (lessons.ActiveTutorialId == LESSON_SCROLL && m_select_position.IsAlive())
        {
            m_select_position.SetScrollPos(1);
            m_manager.ScrollPos = 1;
        }
        if (lessons.ActiveTutorialId == LESSON_FOR_RACE && m_manager.PrevSceneId != (int)Shell.SceneID.RaceSelectMachine)
        {
            MenuTutorialManager.ClearUserInfoFlag(LESSON_FOR_RACE); // it goes on only where it began
            lessons.ActiveDataId = 0;
            lessons.ActiveTutorialId = 0;
            return;
        }
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // The callback may come after the screen is gone, and then there is nothing to
                // point at.
                if (IsDestroyed)
                    return;
                if (button_id == BUTTON_DETAIL)
                    Panel?.SetActiveStatus(false); // it would lie over the key that opens it
                // Remembered before the button is switched on for the arrow and put back right
                // after, so the tutorial doesn't leave a save button usable that wasn't.
                bool was_usable = m_footer.OrNull()?.ExecuteButtonInteractable ?? false;
                if (button_id == BUTTON_SAVE && m_footer.IsAlive())
                    m_footer.ExecuteButtonInteractable = true; // an arrow needs a live button
                MenuTutorialManager.InstantiateViewArrowObject(
                    getButtonObject(button_id),
                    arrow_position,
                    arrow_type,
                    setupTutorial,
                    button_id == BUTTON_POSITION
                );
                if (button_id == BUTTON_SAVE && m_footer.IsAlive())
                    m_footer.ExecuteButtonInteractable = was_usable;
                MenuTutorialManager.ClearTutorial(null);
            }
        );
    }

    /// <summary>
    /// Finds the owner of a button by its number: 3 is looked up in the footer, 40000 in the panel.
    /// Unknown numbers and owners that are gone give null.
    /// </summary>
    private GameObject? getButtonObject(int button_id) =>
        button_id switch
        {
            BUTTON_POSITION => m_select_position.OrNull()?.GetButtonObject(button_id),
            40000 or BUTTON_DETAIL => Panel?.GetButtonObject(button_id),
            >= 1 and <= 6 or 80002 or BUTTON_SAVE => m_footer.OrNull()?.GetButtonObject(button_id),
            _ => null,
        };
}
