using System.Globalization;

namespace Tavrin.Client.Menu;

/// <summary>
/// Uses the engine as the game will: a lit machine of exchangeable parts in a picture of the interface, a list of thousands of rows,
/// a dialog, a text field, a cover with one hole, sounds and music in blocks. Stands in the scene that is kept for development.
/// </summary>
[SceneBehaviour]
public sealed partial class Workbench : Component
{
    public const int ROW_COUNT = 5000;
    private const int MUSIC = 1,
        MUSIC_BLOCKS = 2;
    private const string RICH =
        "<b>Bold</b>, <color=red>red</color>, <size=44>large</size> und schön, 日本語の長い文章はどこでも改行できますが、句読点は行頭に来ません。";

    [SceneData]
    private Label m_text_speed = null!;

    [SceneData]
    private Label m_text_rich = null!;

    [SceneData]
    private Label m_text_dialog = null!;

    [SceneData]
    private Label m_text_cover = null!;

    [SceneData]
    private Label m_text_music = null!;

    [SceneData]
    private InputField m_input = null!;

    [SceneData]
    private ReuseScrollList m_list = null!;

    [SceneData]
    private ButtonEx m_button_dialog = null!;
    private PartialTouchCover? m_cover;
    private double m_count_from;
    private int m_frames;

    public SelectDialog? Dialog { get; private set; }
    public ReuseScrollList List => m_list;
    public InputField Input => m_input;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_text_rich.Text = RICH;
        m_text_dialog.Text = "Dialog";
        m_text_cover.Text = "Cover";
        m_text_music.Text = "Music";
        m_list.OnUpdateItemAction = static (index, row) => row.GetComponent<WorkbenchRow>()!.Show(index);
        m_list.ItemCount = ROW_COUNT;
        SetUpMachine(scene);
        // The manager's table holds this scene from the next frame on.
        App.Current.MainThread.Post(() => SoundUtility.PlayBGMWithBlock(MUSIC, 0));
    }

    protected override void OnUpdate()
    {
        TurnMachine();
        CountFrames();
    }

    private void CountFrames()
    {
        m_frames++;
        double now = App.Current.Clock.RealTime;
        if (now - m_count_from < 1)
            return;
        m_text_speed.Text = string.Create(CultureInfo.InvariantCulture, $"{m_frames / (now - m_count_from):0} / s");
        m_count_from = now;
        m_frames = 0;
    }

    public void OnClickedButtonDialog()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Dialog = SelectDialog.Instantiate(new SelectDialog.Arg("Workbench", "TEXT_ID_OK", "TEXT_ID_CANCEL", flag_button_auto_close: true));
        Dialog?.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(RICH));
    }

    /// <summary>Only the key of the dialog can be touched, and ends it.</summary>
    public void OnClickedButtonCover()
    {
        if (m_cover == null)
            m_cover = PartialTouchCover.Instantiate(
                new PartialTouchCover.ArgsForButton { ClickablesList = [m_button_dialog], IsAutoDestroy = true }
            );
    }

    public void OnClickedButtonMusic() => SoundUtility.SetBGMBlockIndex(SoundUtility.GetCurrentBGMBlockIndex() % MUSIC_BLOCKS + 1);

    /// <summary>What the player writes is never read as tags.</summary>
    public void OnChangedInput(string text)
    {
        m_text_rich.IsPlain = text.Length > 0;
        m_text_rich.Text = text.Length > 0 ? text : RICH;
    }
}
