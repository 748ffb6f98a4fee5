/*
 * Keeps two records of who uses a sheet, scene numbers and category tags, and leaves it in the
 * mixer until both are empty. Loading a scene fills the records, unloading it clears them, and
 * players add their own scene through AddCueSheet. Menu cues all go through one SoundPlayer, where
 * frame numbers decide whether a touch has had its sound; OnLateUpdate plays what a tap still
 * lacks. The static methods act on a single living instance and do nothing, or return an empty
 * result, without one.
 */
namespace Tavrin.Client.Shell;

/// <summary>
/// Owner of all sheets of sounds: each is loaded as long as a scene or a scene tag uses it. Also plays the menu's sounds.
/// </summary>
public sealed class SoundStock : Component
{
    public const string ASSET_BUNDLE_PATH = "Assets/Data/Bundle/xxxxx/Sound";
    public const string DEFAULT_CUE_SHEET_NAME = "BGM";
    public const string MENU_CUE_SHEET_NAME = "OutGame";
    public const string JINGLE_CUE_SHEET_NAME = "Jingle";

    private const double SECONDS_OF_ANSWER = 1;

    /// <summary>The middleware's main categories, by number.</summary>
    private static readonly string[] s_categories = ["SE", "BGM", "VOICE"];

    private static SoundStock? s_instance;

    /// <summary>
    /// Order matters: cue numbers and banks are looked up from the front, so the built-in manifest
    /// wins over those added later.
    /// </summary>
    private readonly List<SoundManifest> m_manifests = [SoundManifest.CreateBuiltIn()];
    private readonly Dictionary<string, IntSet> m_use_cue_sheet_scene = [];
    private readonly Dictionary<string, HashSet<SceneCategoryTagDefines>> m_use_cue_sheet_category = [];
    private SoundPlayer m_menu_se_player = null!;
    /// <summary>
    /// Slot of the last menu cue, then frame numbers that are compared with one another. A negative
    /// m_tapped_frame means that no tap is pending.
    /// </summary>
    private int m_last_menu_se = -1,
        m_last_menu_se_frame = -1,
        m_tapped_frame = -1,
        m_answer_frame = -1,
        m_act_frame,
        m_down_frame,
        m_unsaid;
    private double m_answered_at;

    private static SoundStock? Instance => s_instance.OrNull();
    private static SoundMixer Mixer => App.Current.Sound;

    protected override void OnCreated()
    {
        // The first living stock remains the one that static calls reach.
        s_instance = Instance ?? this;
        m_menu_se_player = AddComponent<SoundPlayer>();
        SceneStock.OnLoad.AddListener(OnLoadScene);
        SceneStock.OnUnload.AddListener(OnUnloadScene);
    }

    public static bool IsInitialized => Instance is not null;

    public static bool HasCueSheet(string name) => Instance is not null && Mixer.HasSheet(name);

    /// <summary>A scene uses a sheet from now on.</summary>
    public static void AddCueSheet(string name, SceneID scene)
    {
        if (Instance is not { } stock || name.Length == 0)
            return;
        // Recorded before loading, so a sheet that can't be read yet still has its user, and the
        // next call tries again. Scenes are held as a set, not counted: one removal undoes any
        // number of additions.
        stock.ScenesOf(name).Add((int)scene);
        stock.LoadSheet(name);
    }

    public static void RemoveCueSheet(string name, SceneID scene)
    {
        if (Instance is not { } stock || !stock.m_use_cue_sheet_scene.TryGetValue(name, out IntSet? scenes))
            return;
        scenes.Remove((int)scene);
        stock.RemoveUnused(name);
    }

    /// <summary>-1 when nothing was played.</summary>
    public static int PlayMenuSE(int cue_id) => PlayMenuSE(MENU_CUE_SHEET_NAME, cue_id);

    public static int PlayMenuSE(string sheet, int cue_id)
    {
        if (Instance is not { } stock)
            return -1;
        int frame = App.Current.Clock.FrameNumber;
        // One touch, one sound: what was decided and at once refused is only refused, else the first answer counts.
        if (cue_id == OutGame_SE.Menu_General_Error && stock.m_last_menu_se_frame == frame)
            StopMenuSE(stock.m_last_menu_se, immediately: true);
        if (IsAnswer(cue_id))
        {
            // Suppresses a second answer to one touch. If the finger lifts and the answer sounds
            // in frame 100, a further answer in frame 110 is dropped when less than a second has
            // passed; a new touch or key lets it through. IsActing is asked as well because
            // m_act_frame is only brought up to date in OnLateUpdate.
            if (stock.IsAnswered())
                return -1;
            (stock.m_answer_frame, stock.m_answered_at) = (frame, App.Current.Clock.UnscaledTime);
        }
        // Stamped even if the player finds no free slot, so OnLateUpdate won't add a press. A
        // suppressed answer has returned before this and leaves no stamp.
        stock.m_last_menu_se_frame = frame;
        return stock.m_last_menu_se = stock.m_menu_se_player.PlaySound(sheet, cue_id);
    }

    private static bool IsAnswer(int cue_id) =>
        cue_id is OutGame_SE.Menu_General_Normal_Decide or OutGame_SE.Menu_General_Final_Decide or OutGame_SE.Menu_General_Tap_Cancel;

    /// <summary>The next window or screen, which the same touch has brought, may want to answer it, too.</summary>
    private bool IsAnswered() =>
        m_answer_frame == App.Current.Clock.FrameNumber
        || m_answer_frame >= m_act_frame && !IsActing && App.Current.Clock.UnscaledTime - m_answered_at < SECONDS_OF_ANSWER;

    private static bool IsActing =>
        App.Current.Input.KeyStrokes.Count > 0
        || App.Current.Input.Touches.Any(static touch => touch.Phase is TouchPhase.Began or TouchPhase.Ended);

    /// <summary>A button was tapped. If nothing has sounded since the finger came down, nor does until the next frame, the press is
    /// heard.</summary>
    public static void OnTapped(int down_frame)
    {
        if (Instance is { } stock)
        {
            // Sounds from this frame onward count as the tap's own.
            stock.m_down_frame = down_frame;
            stock.m_tapped_frame = App.Current.Clock.FrameNumber;
            stock.m_unsaid = OutGame_SE.Menu_General_Press;
        }
    }

    /// <summary>Return ended a field and stands for its window's button.</summary>
    public static void OnEntered() => OnTapped(App.Current.Clock.FrameNumber);

    /// <summary>A screen opens over another. If a tap did it and nothing sounds, a decision is heard in place of the press.</summary>
    public static void OnScreenOpened()
    {
        // Only replaces the pending cue. It must follow OnTapped, which sets the press again, and
        // has no effect without a pending tap.
        if (Instance is { } stock)
            stock.m_unsaid = OutGame_SE.Menu_General_Normal_Decide;
    }

    /// <summary>What was tapped will sound a little later.</summary>
    public static void OnTapAnswered()
    {
        // Makes OnLateUpdate believe that a cue has already sounded.
        if (Instance is { } stock)
            stock.m_last_menu_se_frame = App.Current.Clock.FrameNumber;
    }

    protected override void OnLateUpdate()
    {
        if (IsActing)
            m_act_frame = App.Current.Clock.FrameNumber;
        // Waits one frame after the tap, so that whatever the tap set off can still sound first.
        if (m_tapped_frame < 0 || App.Current.Clock.FrameNumber == m_tapped_frame)
            return;
        // With the finger down in frame 40 and the tap in 46, a last cue in 39 lets the pending
        // one play in the next frame; a last cue in 43 keeps it silent.
        if (m_last_menu_se_frame < m_down_frame)
            PlayMenuSE(m_unsaid);
        m_tapped_frame = -1;
    }

    public static bool IsPlayingMenuSE(int slot) => Instance?.m_menu_se_player.IsPlaying(slot) ?? false;

    public static void StopMenuSE(int slot, bool immediately) => Instance?.m_menu_se_player.StopSoundByPlaybackIndex(slot, immediately);

    public static void SetSoundControlMenuSe(string control, float value) => Instance?.m_menu_se_player.SetControl(control, value);

    public static void SetVolume(int category, float volume)
    {
        if (IsInitialized && (uint)category < (uint)s_categories.Length)
            Mixer.SetCategoryVolume(s_categories[category], volume);
    }

    /// <summary>
    /// Also 0 without a stock or for an unknown category, which callers can't tell from a muted
    /// one.
    /// </summary>
    public static float GetVolume(int category) =>
        IsInitialized && (uint)category < (uint)s_categories.Length ? Mixer.GetCategoryVolume(s_categories[category]) : 0;

    public static void AddSoundDescription(SoundManifest? manifest)
    {
        if (Instance is { } stock && manifest is not null && !stock.m_manifests.Contains(manifest))
            stock.m_manifests.Add(manifest);
    }

    /// <summary>Forgets the manifests that came from bundles.</summary>
    public static void ResetSoundDescription() => Instance?.m_manifests.RemoveAll(manifest => manifest.IsAssetBundle);

    /// <summary>The sheet of a cue; music that no manifest names lies in "BGM".</summary>
    public static string GetCueSheetName(int cue_id)
    {
        foreach (SoundManifest manifest in Instance?.m_manifests ?? [])
            if (manifest.IDCueCorrespondence.TryGetValue(cue_id, out string? sheet))
                return sheet;
        return DEFAULT_CUE_SHEET_NAME;
    }

    private IntSet ScenesOf(string name) =>
        m_use_cue_sheet_scene.TryGetValue(name, out IntSet? scenes)
            ? scenes
            : m_use_cue_sheet_scene[name] = new IntSet(SceneObject.SCENE_ID_COUNT);

    private void LoadSheet(string name)
    {
        // Tries manifests in turn until one names the sheet, its bank can be read and the mixer
        // accepts it. If none does, the sheet is silently absent; HasCueSheet tells.
        if (Mixer.HasSheet(name))
            return;
        foreach (SoundManifest manifest in m_manifests)
            if (manifest[name] is { } define && ReadBank(manifest, define) is { } bank && Mixer.AddSheet(name, bank))
                return;
    }

    private static byte[]? ReadBank(SoundManifest manifest, SoundManifest.CueSheetDefine define)
    {
        if (!manifest.IsAssetBundle)
            return App.Current.Assets.TryLoad<TextAsset>(define.m_bank_file, keeps: false)?.Bytes;
        (string bundle, string file) = DataAsset
            .Get<AssetBundleStock>()
            .GetAssetBundleAddress(ASSET_BUNDLE_PATH, AssetBundleCache.GetRawFileNameInAssetBundle(define.m_bank_file));
        string path = FileIO.CreateFilePath($"{bundle}/{file}");
        // Null for an unknown bundle or a file that isn't on disk lets LoadSheet go on to the next
        // manifest.
        return bundle.Length > 0 && FileIO.IsExistFilePath(path) ? File.ReadAllBytes(path) : null;
    }

    private void RemoveUnused(string name)
    {
        // Either kind of user alone keeps the sheet loaded.
        if (m_use_cue_sheet_scene.TryGetValue(name, out IntSet? scenes) && scenes.Exists)
            return;
        if (m_use_cue_sheet_category.TryGetValue(name, out HashSet<SceneCategoryTagDefines>? tags) && tags.Count > 0)
            return;
        if (Mixer.HasSheet(name))
            Mixer.RemoveSheet(name);
    }

    private void OnLoadScene(SceneID id)
    {
        if (SceneStock.GetSceneManifest(id) is not { } manifest)
            return;
        foreach (string sheet in manifest.SoundCueSheet)
            AddCueSheet(sheet, id);
        foreach ((string sheet, SceneCategoryTagDefines tag) in SheetsOf(manifest.SceneCategoryTags))
        {
            if (!m_use_cue_sheet_category.TryGetValue(sheet, out HashSet<SceneCategoryTagDefines>? tags))
                m_use_cue_sheet_category[sheet] = tags = [];
            tags.Add(tag);
            LoadSheet(sheet);
        }
    }

    private void OnUnloadScene(SceneID id)
    {
        // Covers every sheet, including those that players added while the scene ran, not just the
        // ones its manifest lists.
        foreach (IntSet scenes in m_use_cue_sheet_scene.Values)
            scenes.Remove((int)id);
        // A tag may be shared, so it is dropped only when SceneStock reports it unused.
        foreach ((string sheet, SceneCategoryTagDefines tag) in SheetsOf(SceneStock.GetSceneManifest(id)?.SceneCategoryTags))
            if (
                !SceneStock.IsCategoryTagUsed(tag)
                && m_use_cue_sheet_category.TryGetValue(sheet, out HashSet<SceneCategoryTagDefines>? tags)
            )
                tags.Remove(tag);
        // Runs after both records are cleared, and over the keys of both, since a sheet may appear
        // in just one.
        foreach (string sheet in m_use_cue_sheet_scene.Keys.Union(m_use_cue_sheet_category.Keys).ToArray())
            RemoveUnused(sheet);
    }

    /// <summary>
    /// Pairs each given tag with the sheets that list it; null tags give no pairs. Evaluated
    /// lazily, so m_manifests must not change while a caller loops over it.
    /// </summary>
    private IEnumerable<(string sheet, SceneCategoryTagDefines tag)> SheetsOf(SceneCategoryTagDefines[]? tags) =>
        from manifest in m_manifests
        from tag in tags ?? []
        from define in manifest.CueSheetDefines
        where define.Value.m_use_scene_tags.Contains(tag)
        select (define.Key, tag);
}
