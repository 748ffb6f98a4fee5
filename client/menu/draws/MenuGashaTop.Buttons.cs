/*
 * Shows a draw button for each option of the selected campaign, in one of two ways chosen by
 * stepType. Plain campaigns fill a row whose children are reused by position; step campaigns
 * spread their buttons over fixed places around m_select_stepup_button_index. ResetButtons empties
 * both and picks the starting step, updateViewButton draws the present state, and MoveStepup
 * shifts the steps and then calls it again. A move holds m_flag_move, which the featured items use
 * as well.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// One key an option: in a row, or as steps that follow each other.
public sealed partial class MenuGashaTop
{
    [SceneData]
    private GameObject m_obj_base_normal = null!;

    [SceneData]
    private RectTransform m_obj_button_normal = null!;

    [SceneData]
    private GameObject m_obj_base_stepup = null!;

    [SceneData]
    private RectTransform m_obj_button_stepup = null!;

    [SceneData]
    private RectTransform[] m_obj_button_pos_stepup = [];

    [SceneData]
    private ButtonEx[] m_button_stepup_flick = [];

    [SceneData]
    private GameObject m_obj_stepup_navi_on = null!;

    [SceneData]
    private GameObject m_obj_stepup_navi_off = null!;
    /// <summary>
    /// Entry i belongs to execList[i]. A missing option keeps its entry, null or hidden, so that
    /// later steps do not slip.
    /// </summary>
    private readonly List<MenuGashaButton?> m_button_list = [];
    private int m_select_stepup_button_index;

    private void ResetButtons()
    {
        m_obj_button_normal.GameObject.RemoveChildren();
        m_select_stepup_button_index = Selected is { stepType: not 0 } campaign ? campaign.currentStepCount : 0;
        foreach (MenuGashaButton? button in m_button_list)
            if (button.IsAlive())
                Destroy(button.GameObject);
        m_button_list.Clear();
    }

    private void updateViewButton()
    {
        bool is_stepup = Selected is { stepType: not 0 };
        m_obj_base_stepup.SetActive(is_stepup);
        m_obj_base_normal.SetActive(!is_stepup);
        if (is_stepup)
            updateViewButtonStepup(Selected!);
        else
            updateViewButtonNormal(Selected);
    }

    private void updateViewButtonNormal(Lottery? campaign)
    {
        int used = 0;
        // Missing options are dropped before counting: if the second of three is missing, the
        // third takes child 1. Without a campaign nothing is counted and HideFrom starts at 0.
        foreach (LotteryExecData option in campaign?.execList.Where(static option => option is not null) ?? [])
        {
            var info = MenuGashaButton.Arg.Of(option, MenuGashaButton.ButtonType.Normal, flag_badge_text: true, m_obj_button_normal);
            // A reused button gets its action through ChangeInfo, a new one as a listener before
            // it is created. option is a fresh variable in each turn, so each button draws its
            // own.
            if (used < m_obj_button_normal.ChildCount && m_obj_button_normal.GetChild(used).GetComponent<MenuGashaButton>() is { } button)
                button.ChangeInfo(info, () => Execute(option));
            else
            {
                info.OnExecute.AddListener(() => Execute(option));
                MenuGashaButton.Instantiate(info);
            }
            used++;
        }
        CellGrid.HideFrom(m_obj_button_normal, used);
    }

    private void updateViewButtonStepup(Lottery campaign)
    {
        for (int i = 0; i < campaign.execList.Count; i++)
        {
            if (i >= m_button_list.Count)
                m_button_list.Add(null);
            if (campaign.execList[i] is not { } option)
            {
                m_button_list[i].OrNull()?.GameObject.SetActive(false);
                continue;
            }
            var info = MenuGashaButton.Arg.Of(
                option,
                MenuGashaButton.ButtonType.Large,
                flag_badge_text: false,
                m_obj_button_stepup,
                option.stepNumber,
                campaign.currentStepCount,
                OnFlickStepupButton
            );
            if (m_button_list[i] is { } made)
                made.ChangeInfo(info, () => Execute(option));
            else
            {
                info.OnExecute.AddListener(() => Execute(option));
                m_button_list[i] = MenuGashaButton.Instantiate(info);
            }
            // With five places and step 1 chosen, step 1 gets place 2 and step 3 gets place 4.
            // Step 4 would need place 5, which does not exist, so it is hidden.
            PlaceStep(m_button_list[i], StepPlace(i), option.stepNumber == campaign.currentStepCount);
        }
        MenuUtility.UpdateViewNavi(m_obj_stepup_navi_on, m_obj_stepup_navi_off, campaign.execList.Count, m_select_stepup_button_index);
        foreach (ButtonEx area in m_button_stepup_flick)
            area.IsEnableFlick = true;
    }

    /// <summary>The chosen step stands in the middle.</summary>
    private RectTransform? StepPlace(int index) =>
        m_obj_button_pos_stepup.ElementAtOrDefault(index + m_obj_button_pos_stepup.Length / 2 - m_select_stepup_button_index);

    private static void PlaceStep(MenuGashaButton? button, RectTransform? place, bool is_current)
    {
        if (!button.IsAlive())
            return;
        button.GameObject.SetActive(place.IsAlive());
        if (!place.IsAlive())
            return;
        (button.Transform.LocalPosition, button.Transform.LocalScale) = (place.LocalPosition, place.LocalScale);
        // The others go to the front of the sibling order, so the current step ends up behind them
        // in it, whatever order the steps are handled in.
        if (is_current)
            button.Transform.SetAsLastSibling();
        else
            button.Transform.SetAsFirstSibling();
    }

    private void MoveStepup(int step)
    {
        // Refuses a move while another runs, and one that would leave the list. An empty list
        // refuses both directions.
        if (m_flag_move || m_select_stepup_button_index + step < 0 || m_select_stepup_button_index + step >= m_button_list.Count)
            return;
        m_flag_move = true;
        MoveAll(
            m_button_list.Select(
                (button, i) =>
                {
                    // The chosen index has not changed yet, so i - step gives the place after the
                    // move: with five places, step 1 chosen and a move of +1, button 2 goes from
                    // place 3 to place 2.
                    RectTransform? place = StepPlace(i - step);
                    if (place == null)
                        button.OrNull()?.GameObject.SetActive(false);
                    return (button.OrNull()?.RectTransform, place);
                }
            ),
            () =>
            {
                // The index changes before the redraw, which works out the places from it.
                m_select_stepup_button_index += step;
                updateViewButton();
                m_flag_move = false;
            }
        );
    }
}
