using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuDressUpLighteningPlate;

namespace Tavrin.Client.Menu;

/// <summary>A column of plates under the machine: the places where its body can be cut, the meshes for the holes, or the body's
/// options.</summary>
[SceneBehaviour]
public sealed partial class MenuDressUpLightening : Component
{
    public enum MenuType { Lightening, Mesh, BodyOption, Num }

    private const int ARGUMENTS = 5;
    private static readonly string[] s_titles = ["TEXT_ID_LIGHTENING", "TEXT_ID_MESH", "TEXT_ID_UI_BODY_OPTIONS"];

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private TextTableText m_text_title = null!;
    [SceneData] private RectTransform m_plate_parent_obj = null!;
    [SceneData] private GameObject m_obj_no_data = null!;

    private readonly List<MenuDressUpLighteningPlate> m_plates = [];
    private SceneObject? m_scene_object;
    private DressingRoom m_room = null!;
    private MenuType m_menu_type = MenuType.Mesh;
    private List<DressUp>? m_dress_up_list;
    private int m_lightening_limit;
    private VisualBodyManager? m_visual_body_manager;
    private bool m_flag_dressing_room;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, MenuType menu_type, List<DressUp>? dress_up_list,
        int lightening_limit, VisualBodyManager? visual_body_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.DressUpLightening, manager, menu_type, dress_up_list, lightening_limit,
        visual_body_manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.Length < ARGUMENTS) arg = new object?[ARGUMENTS];
        m_room = new DressingRoom(scene_obj, arg[0] as MenuPitboxManager, onClickedButtonAr);
        if (arg[1] is MenuType menu_type) m_menu_type = menu_type;
        (m_dress_up_list, m_lightening_limit, m_visual_body_manager) =
            (arg[2] as List<DressUp>, arg[3] as int? ?? 0, arg[4] as VisualBodyManager);
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        m_obj_base.SetActive(false);
        yield return m_room.Gather(SceneID.PitboxMachineSlot);
        if (m_menu_type == MenuType.Lightening) m_room.Manager.ModelMachine.OrNull()?.SetupCameraEffectComponent();
        m_obj_base.SetActive(true);
        m_text_title.text = s_titles[(int)m_menu_type];
        m_room.ShowMachine(MenuStatusMain.SceneType.TuneUpMachine, has_details: m_visual_body_manager is null);
        updateView();
        m_animator.Play("CM_SceneIn");
        m_room.Uncover();
    }

    private void updateView()
    {
        int count = m_room.Body is null ? 0 : m_menu_type == MenuType.BodyOption ? BodyOptionMax : m_lightening_limit;
        m_obj_no_data.SetActive(count < 1);
        for (int i = 0; i < count; i++)
        {
            Arg arg = m_menu_type switch { MenuType.Lightening => CutPlate(i), MenuType.Mesh => MeshPlate(i),
                _ => OptionPlate((BodyOptionType)i) };
            if (i < m_plates.Count) m_plates[i].setArg(arg);
            else if (MenuDressUpLighteningPlate.Instantiate(arg, m_plate_parent_obj, OnClickedButtonSelect) is { } plate)
                m_plates.Add(plate);
        }
        updateViewFooter();
    }

    private void updateViewFooter()
    {
        bool cuts = m_menu_type == MenuType.Lightening;
        m_room.SetKeys(new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose, text_execute = cuts ? "TEXT_ID_EXECUTE_LIGHTENING" : "", on_execute = cuts
                && m_select_index >= 0 ? OnClickedButtonExecute : null,
            prev_clicked_change_scene_button = OnPrevClickedChangeSceneButton,
        });
    }

    private void OnClickedButtonSelect(int index)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_menu_type == MenuType.Lightening) toLightening(index);
        else if (m_menu_type == MenuType.Mesh) ToItems(MenuDressUpSelectItem.MenuType.Mesh, index);
        else ChooseOption((BodyOptionType)index);
    }

    private void ToItems(MenuDressUpSelectItem.MenuType menu, int index)
    {
        m_flag_dressing_room = true;
        MenuDressUpSelectItem.ChangeScene(m_room.Manager, menu, index, m_dress_up_list, m_lightening_limit, null, m_visual_body_manager);
    }

    private void OnClickedButtonClose()
    {
        m_flag_dressing_room = true;
        EndCutting();
        if (m_visual_body_manager is null) MenuDressUpTop.ChangeScene(m_room.Manager, m_dress_up_list, m_lightening_limit, false);
        else MenuVisualBody.ChangeScene(m_room.Manager, MenuVisualBody.BackMode.None, m_visual_body_manager);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    /// <summary>The next screen may take the machine as it finds it.</summary>
    private void OnPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        CloseTriedCut();
        updateView();
        m_room.EndLook(m_visual_body_manager, on_finished);
    }

    private void onClickedButtonAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        m_room.ToTable(preview, setting, m_visual_body_manager, is_trying: m_select_index >= 0);

    protected override void OnDestroyed()
    {
        if (m_scene_object is null) return;
        if (!m_flag_dressing_room) MenuDressUpSelectItem.ResetDressupBody(m_room.Builder);
        EndCutting();
        m_room.Leave();
    }
}
