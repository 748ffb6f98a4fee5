using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// What a moment of pride stands on: the player's own machine in its garage, with light behind it. A band says what has happened, a plate
/// below it one fact. The band goes by itself, or at once with a tap; the ground stays for what follows.
/// </summary>
public sealed class Celebration : Component
{
    public sealed record Words(string Above, string Word, string Fact = "");

    private const string BAND_IN = "Band_In",
        BAND_OUT = "Band_Out";
    private const float YAW = 35,
        DEGREES_A_SECOND = 20 / 3f;
    private const int MOST_FRAMES = 60,
        PODIUM = 3;

    [SceneData]
    private ModelMachine m_garage = null!;

    /// <summary>Two pictures from one place: light can stand between the room and the machine.</summary>
    [SceneData]
    private RenderTextureController m_room = null!,
        m_machine = null!;

    /// <summary>Where the camera stands, how far it looks down, and its angle.</summary>
    [SceneData]
    private float[] m_view = [];

    [SceneData]
    private float m_seconds;

    /// <summary>Off where something else stands in its light.</summary>
    [SceneData]
    private bool m_shows_machine = true;

    [SceneData]
    private Animator m_band = null!;

    [SceneData]
    private Label m_text_above = null!,
        m_text_word = null!,
        m_text_fact = null!;

    [SceneData]
    private GameObject m_obj_fact = null!,
        m_obj_confetti = null!,
        m_obj_touch = null!;
    private bool m_is_ready,
        m_is_tapped;

    /// <summary>Another one than the player's: to be said before the first frame.</summary>
    public Machine? Machine { get; set; }

    protected override void OnCreated()
    {
        m_band.GameObject.SetActive(false);
        m_obj_touch.SetActive(false);
    }

    protected override void OnFirstFrame() => StartRoutine(SetUp());

    /// <summary>The old screen stands until the machine does; one that doesn't come keeps nobody waiting.</summary>
    private IEnumerator SetUp()
    {
        using (MenuScreen.LockForPart())
        {
            if (m_shows_machine)
                Look(m_machine, m_garage.AddCamera(), sees_machine: true);
            Look(m_room, m_garage.Camera, sees_machine: false);
            var needs = new Needs(null);
            if (m_shows_machine)
            {
                needs.Until(() => this.FindSceneObject() is not { AssetBundleStock: null }); // parts come through the scene
                needs.Table(UserDataHolder.MachineList);
            }
            yield return needs.Wait();
            bool is_built = false;
            Machine? machine = m_shows_machine ? Machine ?? MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) : null;
            if (MenuUtility.CreateMachineSetting(machine) is { } setting)
                m_garage.ChangeMachineSetting(
                    new VisualBodySetting(setting.machinePartsSettingList).CreateMachineSettingAppliedVisualInfo(setting),
                    flag_setting_only: false,
                    _ =>
                    {
                        is_built = true;
                        StandInLight();
                    },
                    with_machine_shadow: true
                );
            else
                is_built = true;
            for (int frame = 0; frame < MOST_FRAMES && !is_built; frame++)
                yield return null;
            yield return null; // the cameras have drawn
        }
        m_is_ready = true;
    }

    private void Look(RenderTextureController view, Camera? camera, bool sees_machine)
    {
        if (!camera.IsAlive() || m_view is not [var x, var y, var z, var pitch, var angle])
            return;
        int machine = 1 << ObjectSnapshot.GetDefaultThumnailLayer();
        camera.CullingMask = sees_machine ? machine : camera.CullingMask & ~machine;
        if (sees_machine)
            camera.BackgroundColor = Color.Clear;
        camera.Transform.LocalPosition = new Vector3(x, y, z);
        camera.Transform.LocalAngles = new Vector3(pitch, 180, 0);
        camera.FieldOfView = angle;
        camera.GameObject.SetActive(true);
        view.SetTargetCamera(camera);
    }

    private void StandInLight()
    {
        m_garage.SetRotateYSettingBuilder(0, YAW, 0);
        foreach (
            Transform part in m_garage
                .SettingBuilder.OrNull()
                ?.GetChassisObject()
                .OrNull()
                ?.GetComponentsInChildren<Transform>(includeInactive: true)
                ?? []
        )
            part.GameObject.Layer = ObjectSnapshot.GetDefaultThumnailLayer();
    }

    protected override void OnUpdate()
    {
        if (m_is_ready)
            m_garage.RotateYSettingBuilder(0, DEGREES_A_SECOND * App.Current.Clock.Delta, 0);
    }

    /// <summary>Confetti falls for the podium.</summary>
    public void Honour(int place) => m_obj_confetti.SetActive(place is >= 1 and <= PODIUM);

    /// <summary>Says it for a moment, then goes on.</summary>
    public void Announce(Words words, Action on_finished)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            yield return Say(words);
            m_is_tapped = false;
            m_obj_touch.SetActive(true);
            for (float left = m_seconds; left > 0 && !m_is_tapped; left -= App.Current.Clock.Delta)
                yield return null;
            m_obj_touch.SetActive(false);
            yield return Leave();
            on_finished();
        }
    }

    /// <summary>Until the machine stands there.</summary>
    public IEnumerator Await()
    {
        while (!m_is_ready)
            yield return null;
    }

    /// <summary>Says it until <see cref="Leave"/>.</summary>
    public IEnumerator Say(Words words)
    {
        yield return Await();
        while (StandingPicture.IsOverScreenNow) // its way in would be over before it is seen
            yield return null;
        m_text_above.Text = words.Above;
        m_text_word.Text = words.Word;
        m_text_fact.Text = words.Fact;
        m_obj_fact.SetActive(words.Fact.Length > 0);
        m_band.GameObject.SetActive(true);
        yield return MenuUtility.PlayToEnd(m_band, BAND_IN);
    }

    public IEnumerator Leave()
    {
        yield return MenuUtility.PlayToEnd(m_band, BAND_OUT);
        m_band.GameObject.SetActive(false);
    }

    public void OnTapped() => m_is_tapped = true;
}
