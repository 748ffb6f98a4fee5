/*
 * Fills one row of the name plate list and reports a tap with the plate's id.
 */
namespace Tavrin.Client.Menu;

/// <summary>A name plate to choose.</summary>
public sealed class MenuProfileMyPlatePlate : Component
{
    [SceneData]
    private RectTransform m_obj_myplate = null!;

    [SceneData]
    private GameObject m_obj_check = null!;
    private int m_my_plate_id;
    private Action<int, bool>? m_on_select;

    public void ChangeInfo(int my_plate_id, string racer_name, bool flag_check, Action<int, bool>? on_select)
    {
        m_my_plate_id = my_plate_id;
        m_on_select = on_select;
        // A row can be filled again for another plate, so a MyPlate already there is changed
        // instead of a second one being added.
        if (m_obj_myplate.GetComponentInChildren<MyPlate>(true) is { } shown)
            shown.ChangeInfo(my_plate_id, trophy_id: -1, racer_name);
        else
            MyPlate.Instantiate(new MyPlate.Arg(my_plate_id, TrophyId: -1, racer_name, m_obj_myplate));
        m_obj_check.SetActive(flag_check);
    }

    /// <summary>
    /// The false tells selectItem that the plate isn't locked.
    /// </summary>
    public void OnClickedButton() => m_on_select?.Invoke(m_my_plate_id, false);
}
