/*
 * Shows a machine, rendered live by the studio scene, with its name, nickname, pit icon and keys.
 * The setters for parts, texts and icon only store values and mark the view dirty; OnLateUpdate
 * then applies them in one pass. The studio is loaded by a routine that starts when the scene is
 * initialised. After FlagMenuInitialized the owner sets a machine and calls RequestUpdateMachine,
 * and the picture appears when a build is finished. Presses reach the owner through the event
 * lists.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A live picture of a machine with its name, beside the screen that adds it. What else it shows and which keys it has is the
/// owner's choice.</summary>
[SceneBehaviour]
public sealed class MenuMachineSlot : Component
{
    /// <summary>All hidden at first.</summary>
    [Flags]
    public enum Shown
    {
        /// <summary>
        /// A bit for each part, so that several can be switched in one call: Nickname | Name is 10.
        /// </summary>
        None = 0,
        NicknameInput = 1,
        Nickname = 2,
        PitIcon = 4,
        Name = 8,
        ArrowLeft = 16,
        ArrowRight = 32,
        Preview = 64,
        DetailButton = 128,
        Detail = 256,
        TestRace = 512,
    }

    private const float DISTANCE = 0.34f;
    private static readonly Vector3 s_target = new(0, 0.02f, 0),
        s_view = new(0.6f, -0.42f, -1);

    [SceneData]
    private RenderTextureController m_render_texture_controller = null!;

    [SceneData]
    private Image m_image_pit_icon = null!;

    [SceneData]
    private Sprite[] m_sprite_pit_icons = [];

    /// <summary>Beside the pit icon, and without it.</summary>
    [SceneData]
    private Label m_text_machine_name = null!,
        m_text_machine_name2 = null!;

    [SceneData]
    private GameObject m_obj_button_nickname = null!,
        m_obj_view_nickname = null!;

    [SceneData]
    private Label[] m_text_nickname = [];

    [SceneData]
    private GameObject m_obj_button_detail = null!,
        m_obj_attach_detail = null!,
        m_obj_cover_detail = null!;

    [SceneData]
    private GameObject m_obj_test_race = null!,
        m_obj_preview = null!;

    [SceneData]
    private GameObject m_obj_arrow_l = null!,
        m_obj_arrow_r = null!;

    private SceneObject m_scene_object = null!;
    private MachineImageCapture? m_machin_image_capture;
    private Shown m_shown;
    /// <summary>
    /// At -1 the icon's sprite is left alone. The same number tells OnEndInputNickname which
    /// machine to rename.
    /// </summary>
    private int m_piticon_index = -1;
    private string m_machine_name = "",
        m_machine_nicname = "";
    private MachineSetting? m_machineSetting;
    private bool m_b_gui_dirty;
    /// <summary>
    /// Taken before the slot turns the studio's camera, so that OnDestroyed can put it back.
    /// </summary>
    private Quaternion m_rotation_before;

    /// <summary>Gets -1 or 1.</summary>
    public EventList<int> OnButtonArrow { get; } = new();
    public EventList<string> OnRenamed { get; } = new();
    public EventList OnButtonDetail { get; } = new();

    /// <summary>Wait for it before giving the slot a machine.</summary>
    public bool FlagMenuInitialized { get; private set; }

    public static MenuMachineSlot? GetFacade() => SceneStock.GetSceneObject(SceneID.MachineSlot)?.FindFacade<MenuMachineSlot>();

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.MachineSlot);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Off until ShowPicture, as there is no machine to see before a build is finished.
        m_render_texture_controller.RenderCanvas.Enabled = false;
        // Parts that nobody has asked for by the next late update are hidden then, whatever state
        // the scene was stored in.
        UpdateView();
        StartRoutine(WaitForStudio());
    }

    private IEnumerator WaitForStudio()
    {
        SceneRequest studio = m_scene_object.AddScene(SceneID.MachineImageCapture);
        yield return studio;
        m_machin_image_capture = studio.LoadedSceneObject?.FindFacade<MachineImageCapture>();
        if (m_machin_image_capture.IsAlive())
        {
            Camera camera = m_machin_image_capture.cameraCapture;
            m_rotation_before = camera.Transform.LocalRotation;
            camera.Transform.LocalRotation = Rotations.Look(s_view, Vector3.UnitY);
            // Stepping back from the target along the camera's own forward keeps the target in the
            // middle, DISTANCE away. The rotation must be set first, because Forward follows from
            // it.
            camera.Transform.LocalPosition = s_target - camera.Transform.Forward * DISTANCE;
            m_render_texture_controller.SetTargetCamera(camera);
            camera.GameObject.SetActive(true);
            m_machin_image_capture.onFinishBuild += ShowPicture;
        }
        // Set even when the studio couldn't be had, so that a waiting owner goes on; the slot then
        // works without a picture.
        FlagMenuInitialized = true;
    }

    private void ShowPicture() => m_render_texture_controller.RenderCanvas.Enabled = true;

    /// <summary>The studio may have other users.</summary>
    protected override void OnDestroyed()
    {
        // There is nothing to give back if the studio never came or was destroyed before the slot.
        if (!m_machin_image_capture.IsAlive())
            return;
        m_machin_image_capture.onFinishBuild -= ShowPicture;
        m_machin_image_capture.cameraCapture.Transform.LocalRotation = m_rotation_before;
        m_machin_image_capture.cameraCapture.GameObject.SetActive(false);
    }

    public void SetActive(Shown parts, bool flag)
    {
        // Touches only the given bits: with Name and Preview shown (72), switching Preview off
        // leaves 8.
        m_shown = flag ? m_shown | parts : m_shown & ~parts;
        UpdateView();
    }

    public void SetNickname(string text)
    {
        m_machine_nicname = text;
        UpdateView();
    }

    public void SetName(string text)
    {
        m_machine_name = text;
        UpdateView();
    }

    /// <param name="index">Which of the player's machines it is, too: that one gets the new nickname. An index without a picture leaves the
    /// icon.</param>
    public void SetPitIconIndex(int index)
    {
        m_piticon_index = index;
        UpdateView();
    }

    /// <summary>
    /// Only stores it; the picture follows with the next RequestUpdateMachine.
    /// </summary>
    public void SetMachineSetting(MachineSetting? setting) => m_machineSetting = setting;

    public void UpdateView() => m_b_gui_dirty = true;

    /// <summary>Builds the machine that was set.</summary>
    public void RequestUpdateMachine()
    {
        UpdateView();
        // Without a studio the request is dropped, not kept for later, hence the wait for
        // FlagMenuInitialized.
        m_machin_image_capture.OrNull()?.RequestBuildMachine(m_machineSetting);
    }

    protected override void OnLateUpdate()
    {
        if (!m_b_gui_dirty)
            return;
        // Cleared before the work, so that a change asked for during the pass is taken up in the
        // next frame.
        m_b_gui_dirty = false;
        bool Has(Shown part) => (m_shown & part) != 0;
        m_obj_button_nickname.SetActive(Has(Shown.NicknameInput));
        m_obj_view_nickname.SetActive(Has(Shown.Nickname));
        m_image_pit_icon.GameObject.SetActive(Has(Shown.PitIcon));
        // PitIcon decides which of the two name labels is used. The one beside the icon also
        // disappears when the name is empty.
        m_text_machine_name.GameObject.SetActive(Has(Shown.PitIcon) && Has(Shown.Name) && m_machine_name.Length > 0);
        m_text_machine_name2.GameObject.SetActive(!Has(Shown.PitIcon) && Has(Shown.Name));
        m_obj_arrow_l.SetActive(Has(Shown.ArrowLeft));
        m_obj_arrow_r.SetActive(Has(Shown.ArrowRight));
        m_obj_preview.SetActive(Has(Shown.Preview));
        m_obj_button_detail.SetActive(Has(Shown.DetailButton));
        m_obj_attach_detail.SetActive(Has(Shown.Detail));
        m_obj_cover_detail.SetActive(Has(Shown.Detail));
        m_obj_test_race.SetActive(Has(Shown.TestRace));
        m_text_machine_name.Text = m_text_machine_name2.Text = m_machine_name;
        foreach (Label label in m_text_nickname)
            label.Text = m_machine_nicname;
        // The cast makes -1 a huge number, so one comparison rules out negative and too large
        // indexes.
        if ((uint)m_piticon_index < m_sprite_pit_icons.Length)
            m_image_pit_icon.Sprite = m_sprite_pit_icons[m_piticon_index];
    }

    public void OnClickedButtonArrowL() => OnButtonArrow.Invoke(-1);

    public void OnClickedButtonArrowR() => OnButtonArrow.Invoke(1);

    public void OnClickedButtonDetail() => OnButtonDetail.Invoke();

    public void OnEndInputNickname()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        // Copied, so that the answer concerns the machine shown when the naming began, even if the
        // index changes meanwhile.
        int slot = m_piticon_index;
        MenuUtility.OpenSceneNamingForMachine(slot, is_renamed =>
        {
            // The new name is read from the player's machine, as the answer itself only says
            // whether it was renamed.
            if (is_renamed && MenuUtility.GetMachine(slot) is { } machine)
                OnRenamed.Invoke(machine.name);
        });
    }
}
