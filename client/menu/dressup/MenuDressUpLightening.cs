/*
 * Builds one plate for each cut of the body, or for each body option, and sends a tap on to the
 * cutting, the mesh list or the option. Gather copies the Opening into fields and asks for the
 * machine; Setup then sets the title and calls updateView, which fills the plates and refreshes
 * the footer. m_select_index is the chosen cut, negative for none, and decides whether the execute
 * key has a handler. m_flag_dressing_room tells OnDestroyed whether what was tried stays on the
 * model for the next screen or the stored machine is put back.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuDressUpLighteningPlate;

namespace Tavrin.Client.Menu;

/// <summary>A column of plates under the machine: the places where its body can be cut, the meshes for the holes, or the body's
/// options.</summary>
[SceneBehaviour]
public sealed partial class MenuDressUpLightening : DressingScreen
{
    public enum MenuType
    {
        Lightening,
        Mesh,
        BodyOption,
        Num,
    }

    public sealed record Opening
    {
        public MenuPitboxManager? Manager { get; init; }
        public MenuType Menu { get; init; } = MenuType.Mesh;
        public List<DressUp>? DressUps { get; init; }
        public int LighteningLimit { get; init; }
        public VisualBodyManager? Look { get; init; }
    }

    /// <summary>
    /// Indexed by MenuType, so the order must match the enum; a menu added before Num without a
    /// title here makes Setup throw.
    /// </summary>
    private static readonly string[] s_titles = ["TEXT_ID_LIGHTENING", "TEXT_ID_MESH", "TEXT_ID_UI_BODY_OPTIONS"];

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private RectTransform m_plate_parent_obj = null!;

    [SceneData]
    private GameObject m_obj_no_data = null!;

    private readonly List<MenuDressUpLighteningPlate> m_plates = [];
    private Opening? m_given;
    private MenuType m_menu_type = MenuType.Mesh;
    private List<DressUp>? m_dress_up_list;
    private int m_lightening_limit;
    private VisualBodyManager? m_visual_body_manager;
    private bool m_flag_dressing_room;

    private protected override VisualBodyManager? Look => m_visual_body_manager;
    /// <summary>
    /// Index 0 is a real cut, so only a negative index means that none is chosen.
    /// </summary>
    private protected override bool IsTrying => m_select_index >= 0;

    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        MenuType menu_type,
        List<DressUp>? dress_up_list,
        int lightening_limit,
        VisualBodyManager? visual_body_manager
    ) =>
        ChangeScene(
            new Opening
            {
                Manager = manager,
                Menu = menu_type,
                DressUps = dress_up_list,
                LighteningLimit = lightening_limit,
                Look = visual_body_manager,
            }
        );

    public static SceneRequest? ChangeScene(Opening opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.DressUpLightening, opening);

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_menu_type = opening.Menu;
        m_dress_up_list = opening.DressUps;
        m_lightening_limit = opening.LighteningLimit;
        m_visual_body_manager = opening.Look;
        AskForDressing(needs, opening.Manager);
        // Read after AskForDressing, so that the kept opening holds m_manager even when the caller
        // passed none.
        m_given = opening with { Manager = m_manager };
        // Passed as a function, so the keys are worked out when the footer asks for them and not
        // while the screen is still gathering.
        needs.Footer(() => Keys);
    }

    protected override void Setup()
    {
        if (m_menu_type == MenuType.Lightening)
            m_manager.ModelMachine.OrNull()?.SetupCameraEffectComponent();
        m_text_title.text = s_titles[(int)m_menu_type];
        ShowMachine(MenuStatusMain.SceneType.OtherDetail);
        updateView();
    }

    private void updateView()
    {
        // Cuts and meshes both get one plate per cut the limit allows: a limit of 3 gives plates 0
        // to 2. Without a body the count is 0, which shows the no-data object and fills no plate.
        int count =
            Body is null ? 0
            : m_menu_type == MenuType.BodyOption ? BodyOptionMax
            : m_lightening_limit;
        m_obj_no_data.SetActive(count < 1);
        for (int i = 0; i < count; i++)
        {
            Arg arg = m_menu_type switch
            {
                MenuType.Lightening => CutPlate(i),
                MenuType.Mesh => MeshPlate(i),
                _ => OptionPlate((BodyOptionType)i),
            };
            // Plates are reused by position, so this can run after each change. With two plates
            // and a count of 3, plates 0 and 1 take new values and a third is made.
            if (i < m_plates.Count)
                m_plates[i].setArg(arg);
            else if (MenuDressUpLighteningPlate.Instantiate(arg, m_plate_parent_obj, OnClickedButtonSelect) is { } plate)
                m_plates.Add(plate);
        }
        // The execute handler depends on m_select_index, so the footer has to be given new keys
        // whenever the plates change.
        m_footer.OrNull()?.ChangeSelect(Keys);
    }

    /// <summary>
    /// Built anew at each read. In the cutting menu, index -1 gives no execute handler and index 0
    /// gives one; the other menus have neither text nor handler, as a tap acts at once.
    /// </summary>
    private Footer.ChangeSelectInfo Keys =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            text_execute = m_menu_type == MenuType.Lightening ? "TEXT_ID_EXECUTE_LIGHTENING" : "",
            on_execute = m_menu_type == MenuType.Lightening && m_select_index >= 0 ? OnClickedButtonExecute : null,
            prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
        };

    private void OnClickedButtonSelect(int index)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_menu_type == MenuType.Lightening)
            toLightening(index);
        else if (m_menu_type == MenuType.Mesh)
            ToItems(MenuDressUpSelectItem.MenuType.Mesh, index);
        else
            ChooseOption((BodyOptionType)index);
    }

    private void ToItems(MenuDressUpSelectItem.MenuType menu, int index)
    {
        // Set before the change of scene, so that OnDestroyed leaves tried colours and stickers on
        // the model. For the same reason dress_up_room is null: the model itself carries them
        // over.
        m_flag_dressing_room = true;
        MenuDressUpSelectItem.ChangeScene(
            m_manager,
            menu,
            index,
            m_dress_up_list,
            m_lightening_limit,
            dress_up_room: null,
            m_visual_body_manager
        );
    }

    private void OnClickedButtonClose()
    {
        // The dress-up top is still a dressing screen, so tried colours stay. A visual body
        // manager means the player came from the visual body screen, and goes back there.
        m_flag_dressing_room = true;
        EndCutting();
        if (m_visual_body_manager is null)
            MenuDressUpTop.ChangeScene(m_manager, m_dress_up_list, m_lightening_limit);
        else
            MenuVisualBody.ChangeScene(m_manager, MenuVisualBody.BackMode.None, m_visual_body_manager);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    /// <summary>The next screen may take the machine as it finds it.</summary>
    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        // The cut has to be closed before the plates are filled, or they would still show it as
        // chosen. The flag stays false on this way out, so OnDestroyed also puts the stored
        // colours back.
        CloseTriedCut();
        updateView();
        EndLook(on_finished);
    }

    protected override void OnDestroyed()
    {
        if (!m_flag_dressing_room)
            MenuDressUpSelectItem.ResetDressupBody(Builder);
        // Gather may not have got as far as a manager. After OnClickedButtonClose this is the
        // second call, so EndCutting must bear being called twice.
        if (m_manager is not null)
            EndCutting();
        base.OnDestroyed();
    }
}
