/*
 * Runs a scenario from Begin until its last page has been turned. Begin and Advance only move the
 * page index, reset the message and start the page's sound; OnUpdate compares the current page
 * with what is shown and loads a new picture or place when the names differ. Text waits until both
 * images have loaded, then MessageManager reveals it and Speak adds voice sounds to match. Owners
 * watch NeedsAdvance and IsEnd and pass taps to Advance.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Plays a talk page by page. A tap first completes the page, then turns it.</summary>
public sealed class AdventurePlayer : Component
{
    private const string PICTURES = "Assets/Data/Bundle/xxxxx/Menu/Illust",
        PLACES = "Assets/Data/Bundle/xxxxx/Menu/Talk",
        DESCRIPTION = "Menu/Talk/AdventureDescription",
        ANIMATED = "Menu/Talk/",
        ANIMATED_SUFFIX = ".prefab";

    [SceneData]
    private Label? m_text,
        m_speaker;

    [SceneData]
    private CanvasGroup? m_name_plate;

    [SceneData]
    private AssetBundleImage? m_image,
        m_bg;

    [SceneData]
    private Image? m_bg_partial;

    [SceneData]
    private RectTransform? m_animation_prefab_parent;

    private const int LETTERS_A_SYLLABLE = 3;

    private readonly MessageManager m_message_manager = new();
    private GameObject? m_animation_prefab;
    private SoundPlayer? m_voice;
    private AdventureScenario? m_scenario;
    /// <summary>
    /// Progress of the voice: the last syllable count handled, the last vowel, and how often that
    /// vowel has repeated in a row.
    /// </summary>
    private int m_syllable,
        m_vowel,
        m_alike,
        m_page_index,
        m_playing_se_playback_id = -1;
    /// <summary>
    /// What is on show now. Null at first, so that even a first page with empty names differs and
    /// gets set up.
    /// </summary>
    private string? m_current_image_name,
        m_current_bg_name;
    private Quaternion m_image_rotation_original = Quaternion.Identity;

    /// <summary>Where a talk takes place that doesn't name a place: with the one who speaks first.</summary>
    private string m_home = AdventureScenario.DEFAULT_BG_NAME;
    private bool m_is_partial_bg;

    public bool IsInteractable { get; set; }
    public float MessageSpeed
    {
        set => m_message_manager.MessageSpeed = value;
    }
    public int PageCount => m_scenario?.pages.Length ?? 0;
    /// <summary>
    /// Null without a scenario as well as after the last page: PageCount is then 0, so the index
    /// can't be below it and m_scenario isn't touched.
    /// </summary>
    public AdventureScenario.Page? CurrentPage => m_page_index < PageCount ? m_scenario!.pages[m_page_index] : null;
    public bool IsInProgress => m_scenario is not null;

    /// <summary>The last page has been turned.</summary>
    public bool IsEnd => m_scenario is not null && m_message_manager.IsEnd && m_page_index >= PageCount;

    /// <summary>The page is written and waits.</summary>
    public bool NeedsAdvance => m_scenario is not null && m_message_manager.IsEnd && m_page_index <= PageCount;

    public void Begin(string text_id) =>
        Begin(AdventureScenario.Parse(text_id, App.Current.Assets.TryLoad<AdventureDescription>(DESCRIPTION)));

    public void Begin(List<string> text_ids) =>
        Begin(AdventureScenario.Parse(text_ids, App.Current.Assets.TryLoad<AdventureDescription>(DESCRIPTION)));

    public void Begin(AdventureScenario? scenario)
    {
        m_scenario = scenario;
        m_page_index = 0;
        IsInteractable = true;
        // Pages without a picture are passed over, so a talk that opens with plain text still
        // takes its home from the first one who appears.
        string first = scenario?.pages.FirstOrDefault(static page => page.image.Length > 0)?.image ?? "";
        m_home = App.Current.Assets.TryLoad<AdventureDescription>(DESCRIPTION)?.GetHome(first) is { Length: > 0 } home
            ? home
            : AdventureScenario.DEFAULT_BG_NAME;
        // Read before ShowPlace starts to switch that object on and off; later its state would
        // tell only about the current page.
        m_is_partial_bg = m_bg_partial is { GameObject.ActiveSelf: true };
        m_message_manager.Reset();
        ShowSpeaker("");
        PlaySound();
    }

    public void Advance()
    {
        // While IsInteractable is off, taps neither complete a page nor turn it.
        if (!IsInteractable)
            return;
        if (!m_message_manager.IsEnd)
        {
            Skip();
            return;
        }
        m_page_index++;
        // A page's sound ends with the page, also with the last one. Ids from 0 up are valid, so
        // -1 stands for no sound.
        if (m_playing_se_playback_id >= 0)
            SoundUtility.StopMenuSE(m_playing_se_playback_id, immediately: false);
        m_playing_se_playback_id = -1;
        // The index now equals PageCount, which IsEnd looks for. The message isn't reset here, as
        // IsEnd also needs the message manager to be at its end.
        if (m_page_index >= PageCount)
            return;
        m_message_manager.Reset();
        PlaySound();
    }

    public void Skip()
    {
        if (IsInteractable)
            m_message_manager.Skip();
    }

    private void PlaySound()
    {
        if (CurrentPage is { se_id: > 0 } page)
            m_playing_se_playback_id = SoundUtility.PlayMenuSE(page.se_bundle, page.se_id);
    }

    protected override void OnFirstFrame()
    {
        // Remembered because a page with is_reset_rotation sets the picture upright, and later
        // ones need the scene's own rotation back.
        if (m_image != null)
            m_image_rotation_original = m_image.Transform.LocalRotation;
    }

    protected override void OnUpdate()
    {
        if (m_scenario is null)
            return;
        if (CurrentPage is { } page)
        {
            if (page.image != m_current_image_name)
                ShowPicture(page);
            if (page.bg_name != m_current_bg_name)
                ShowPlace(page.bg_name);
        }
        // With either image still loading the label is blank and the message isn't begun, so no
        // letters are revealed over an old or missing picture.
        if (m_image is { IsLoading: true } || m_bg is { IsLoading: true })
            m_text.ShowTyped("");
        else
        {
            m_message_manager.Begin(CurrentPage?.message ?? "");
            m_message_manager.SetDisplayText(m_text);
            if (CurrentPage is { } shown)
                ShowSpeaker(shown.speaker_name);
        }
        Speak();
    }

    /// <summary>The name comes with the face, and after the last page both stay until the talk has faded.</summary>
    private void ShowSpeaker(string name)
    {
        // Hidden through its alpha; the label keeps the old name, which can't be seen then.
        if (m_name_plate != null)
            m_name_plate.Alpha = name.Length > 0 ? 1 : 0;
        if (name.Length > 0)
            m_speaker.ShowTyped(name);
    }

    /// <summary>A syllable with every few letters, so that it ends when the player taps on. A third one alike would drone.</summary>
    private void Speak()
    {
        // Lengths 0 to 2 count as syllable 0, 3 to 5 as 1, so a sound is due at every third
        // letter. Several updates within one syllable stop at the comparison below.
        int syllable = m_message_manager.DisplayLength / LETTERS_A_SYLLABLE;
        if (syllable == m_syllable)
            return;
        // Stored before the checks that follow, so a syllable without a vowel is passed over and
        // not tried again on the next update.
        m_syllable = syllable;
        if (m_message_manager.IsEnd || m_message_manager.LastVowel is not (>= 0 and var vowel))
            return;
        // In a run of one vowel, m_alike goes 0, 1, 2, 3, 4: the sounds at 0 and 1 play, 2 is
        // silent, 3 and 4 play again. The cue is found by adding the vowel's number to
        // Talk_Vowel_A, so those cues must stay in vowel order.
        m_alike = vowel == m_vowel ? m_alike + 1 : 0;
        m_vowel = vowel;
        if (m_alike % 3 < 2)
            (m_voice ??= AddComponent<SoundPlayer>()).PlaySound(SoundStock.MENU_CUE_SHEET_NAME, OutGame_SE.Talk_Vowel_A + vowel);
    }

    private void ShowPicture(AdventureScenario.Page page)
    {
        m_current_image_name = page.image;
        // Comes first, since the test below depends on whether an animated picture was made; if
        // so, the still image is emptied so that they don't overlap.
        ShowAnimated(page.image);
        if (m_image == null)
            return;
        if (page.image.Length == 0 || m_animation_prefab != null)
        {
            m_image.SetBundleAndFileName(bundle: "", file: "", on_end: null);
            return;
        }
        // The rotation is set only once the new picture has arrived, so the old one doesn't tilt
        // while waiting. By then the image may be gone and the page turned, hence the null check
        // and the fresh look at CurrentPage.
        m_image.SetBundleAndFileName(BundleOf(PICTURES, $"Texture/{page.image}.png"), $"Texture/{page.image}.png", () =>
        {
            if (m_image != null)
                m_image.Transform.LocalRotation = CurrentPage is { is_reset_rotation: true }
                    ? Quaternion.Identity
                    : m_image_rotation_original;
        });
    }

    /// <summary>A picture that moves, in place of a still one.</summary>
    private void ShowAnimated(string name)
    {
        // The earlier animation goes in any case, even if the new page has none. A name such as
        // wave.prefab loads Menu/Talk/wave, as the ending is cut off.
        Destroy(m_animation_prefab.OrNull());
        m_animation_prefab =
            m_animation_prefab_parent != null
            && name.EndsWith(ANIMATED_SUFFIX, StringComparison.Ordinal)
            && App.Current.Assets.TryLoad<GameObject>(ANIMATED + name[..^ANIMATED_SUFFIX.Length]) is { } template
                ? Instantiate(template, m_animation_prefab_parent)
                : null;
    }

    private void ShowPlace(string name)
    {
        m_current_bg_name = name;
        if (m_bg == null)
            return;
        // A named place is used as it is. Without a name, the full background is emptied if the
        // partial one takes over; otherwise it shows the home found in Begin.
        string file =
            name.Length > 0 ? name
            : m_is_partial_bg ? ""
            : m_home; // a picture shows itself when it has come
        m_bg.SetBundleAndFileName(file.Length > 0 ? BundleOf(PLACES, file) : "", file, on_end: null);
        if (!m_is_partial_bg)
            return;
        // Can't be null here: m_is_partial_bg is only true if Begin found the object.
        m_bg_partial!.GameObject.SetActive(name.Length == 0);
    }

    /// <summary>Label of the bundle that holds a file; none when nobody has it.</summary>
    private string BundleOf(string path, string file) =>
        SceneObject.Of(GameObject)?.AssetBundleStock?.GetAssetBundleAddress(path, file) is { } address ? address.BundleName : "";
}

/// <summary>
/// Extension methods can be called on null, so a label left unset in the scene is skipped without a
/// check by each caller.
/// </summary>
file static class Labels
{
    public static void ShowTyped(this Label? label, string text)
    {
        if (label != null)
            label.Text = text;
    }
}
