/*
 * Shows one cut, mesh place or body option and reports a tap by its id. Instantiate makes the
 * plate and stores the callback, then setArg fills it; the owner calls setArg again to refresh the
 * same plate. PlateType sorts plates into parts with an icon, switches with an on or off mark, and
 * cuts or meshes with a state text. State then decides which of these are shown and whether the
 * button answers.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One cut of the body, or one of its options. The whole plate answers a tap.</summary>
public sealed class MenuDressUpLighteningPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/DressUp/MenuDressUpLighteningPlate";

    public enum PlateType
    {
        Lightening,
        Mesh,
        Doll,
        Led,
        Wing,
        Cowl,
        Num,
    }

    public enum StateType
    {
        Finish,
        Enable,
        Disable,
        Num,
    }

    public sealed record Arg(PlateType PlateType, int Id, string Name)
    {
        public StateType State { get; init; } = StateType.Enable;

        /// <summary>A cut is the chosen one; a wing or cowl is on.</summary>
        public bool Select { get; init; }

        /// <summary>The light or driver that is worn.</summary>
        public MachineParts? Parts { get; init; }
        public string StringInfo { get; init; } = "";

        /// <summary>Why it can't be chosen.</summary>
        public string StringAttention { get; init; } = "";

        /// <summary>A touch leads to what is missing.</summary>
        public bool LeadsOn { get; init; }
    }

    /// <summary>By <see cref="StateType"/>.</summary>
    private static readonly string[] s_states = ["TEXT_ID_FINISHED", "TEXT_ID_ENABLE", "TEXT_ID_DISABLE"];

    [SceneData]
    private ButtonEx m_button = null!;

    [SceneData]
    private GameObject m_obj_chosen = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_state = null!;

    [SceneData]
    private Label m_text_info = null!;

    [SceneData]
    private Label m_text_attention = null!;

    /// <summary>By <see cref="StateType"/>.</summary>
    [SceneData]
    private GameObject[] m_obj_state = [];

    [SceneData]
    private RectTransform m_obj_icon = null!;

    [SceneData]
    private GameObject m_obj_on = null!;

    [SceneData]
    private GameObject m_obj_off = null!;

    private Action<int>? m_on_selected;
    private IconParts? m_icon;
    private int m_id;

    /// <summary>
    /// Null when the widget can't be made; the caller then has no plate to keep.
    /// </summary>
    public static MenuDressUpLighteningPlate? Instantiate(Arg arg, RectTransform parent, Action<int> on_selected)
    {
        if (Widget.Make<MenuDressUpLighteningPlate>(TEMPLATE_PATH, parent) is not { } plate)
            return null;
        plate.m_on_selected = on_selected;
        plate.setArg(arg);
        return plate;
    }

    public void setArg(Arg arg)
    {
        // OnClickedButtonSelect sends this id, so a reused plate reports what it shows now and not
        // what it was made for.
        m_id = arg.Id;
        // Cuts and meshes are neither part nor switch, so they fall through to the plain state
        // display below.
        bool is_part = arg.PlateType is PlateType.Doll or PlateType.Led,
            is_switch = arg.PlateType is PlateType.Wing or PlateType.Cowl,
            is_usable = arg.State != StateType.Disable;
        string deed =
            is_part ? "TEXT_ID_EQUIP"
            : is_switch ? "TEXT_ID_REMOVAL"
            : arg.PlateType == PlateType.Mesh ? "TEXT_ID_MESH"
            : "TEXT_ID_LIGHTENING";
        m_text_name.Text = arg.Name;
        // a switch speaks for itself
        m_text_state.ShowText(is_switch && is_usable ? "" : TextTable.GetText(deed) + TextTable.GetText(s_states[(int)arg.State]));
        m_text_info.ShowText(is_usable ? arg.StringInfo : "");
        m_text_attention.ShowText(arg.StringAttention);
        // A finished cut can't be made again, but a finished mesh can still be opened to change
        // it. LeadsOn overrides all of this: a disabled plate with LeadsOn still answers a tap.
        m_button.IsInteractable = arg.LeadsOn || is_usable && (arg.PlateType, arg.State) is not (PlateType.Lightening, StateType.Finish);
        m_obj_chosen.SetActive(arg.Select && !is_switch);
        // State Enable is 1, so object 1 is shown and the others are hidden. A usable wing or cowl
        // hides them all, since its on or off mark takes their place; a disabled one shows object
        // 2.
        for (int state = 0; state < m_obj_state.Length; state++)
            m_obj_state[state].SetActive(state == (int)arg.State && !(is_switch && is_usable));
        // Both marks are set on each call, as the plate may have shown the other one before. A
        // disabled switch shows neither.
        m_obj_on.SetActive(is_switch && is_usable && arg.Select);
        m_obj_off.SetActive(is_switch && is_usable && !arg.Select);
        m_obj_icon.GameObject.SetActive(is_part && is_usable);
        // The icon is made at the first need and kept in m_icon, so later calls only change the
        // part it shows. Plates that never show a part never make one.
        if (is_part && is_usable)
            DressingIcons.ShowPart(
                m_icon ??= DressingIcons.MakeIcon(m_obj_icon),
                arg.Parts,
                arg.PlateType == PlateType.Led ? PositionId.BODY_OPTION_LED : PositionId.BODY_OPTION_DRIVER
            );
    }

    public void OnClickedButtonSelect() => m_on_selected?.Invoke(m_id);
}
