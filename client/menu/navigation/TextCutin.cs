/*
 * Plays an animated cut-in over the active scene. OpenScene packs its arguments into one Opening,
 * which OnInitializeEnd takes out again to choose text, sound and pictures. OnUpdate then follows
 * the animator: from half of the animation it runs the middle callback once, and at the end it
 * closes the scene. The finished callback waits for OnDestroyed, so it comes after the closing,
 * whatever caused it.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A short moment of pride after something was built, tuned up or painted.</summary>
[SceneBehaviour]
public sealed class TextCutin : Component
{
    /// <summary>
    /// The values are indexes into s_types, so order and count must match there. Invalid lies just
    /// past the last row and gets neither text nor sound.
    /// </summary>
    public enum CutinType
    {
        BuildMachine,
        TuneUp,
        Color,
        Lightening,
        Mesh,
        Sticker,
        Invalid,
    }

    private sealed record Opening(
        CutinType Type,
        int Target,
        List<int> Keys,
        ExecuteCustomizeEffectData? Effect,
        int DressupCategory,
        Sprite?[] Photos,
        Action? OnMiddle,
        Action? OnFinished
    );

    private static readonly (string text, int sound)[] s_types =
    [
        ("TEXT_ID_CUTIN_BUILDING", OutGame_SE.Unboxing_KitBox),
        ("TEXT_ID_CUTIN_TUNE_UP", 51),
        ("TEXT_ID_CUTIN_COLORING", 53),
        ("TEXT_ID_CUTIN_LIGHTENING", 54),
        ("TEXT_ID_CUTIN_MESH", 55),
        ("TEXT_ID_CUTIN_STICKER", 55),
    ];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_text = null!;

    [SceneData]
    private Image m_image_item = null!;

    [SceneData]
    private List<Image?> m_image_key = [];

    /// <summary>Before and after.</summary>
    [SceneData]
    private List<Image?> m_image_photo = [];

    /// <summary>The same, photographed.</summary>
    [SceneData]
    private Image[] m_image_own = [];

    [SceneData]
    private GameObject m_obj_own = null!;
    /// <summary>
    /// Set while the animation is being followed; null before a valid opening and again once
    /// closing has begun, which keeps OnUpdate idle.
    /// </summary>
    private SceneObject? m_scene_object;
    private Action? m_on_finished,
        m_on_animetion_middle;

    /// <param name="item_id_key">What was used for it.</param>
    /// <param name="photos">Of the machine itself, before and after; this scene throws them away.</param>
    /// <param name="on_animetion_middle">The screen is covered: what lies below can change unseen.</param>
    public static void OpenScene(
        CutinType type,
        int item_id_target,
        List<int>? item_id_key = null,
        ExecuteCustomizeEffectData? execute_customize_effect = null,
        Action? on_finished = null,
        Action? on_animetion_middle = null,
        int dressup_category = -1,
        params Sprite?[] photos
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.TextCutin,
                new Opening(
                    type,
                    item_id_target,
                    item_id_key ?? [],
                    execute_customize_effect,
                    dressup_category,
                    photos,
                    on_animetion_middle,
                    on_finished
                )
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        // Without an Opening there is nothing to play; m_scene_object stays null, so OnUpdate does
        // nothing until the scene is gone.
        if (args.FirstOrDefault() is not Opening given)
        {
            scene.CloseSelfScene();
            return;
        }
        m_scene_object = scene;
        m_on_finished = given.OnFinished;
        m_on_animetion_middle = given.OnMiddle;
        // The cast turns a negative value into a huge one, so a single comparison rejects both -1
        // and Invalid, which is 6.
        if ((uint)given.Type < s_types.Length)
        {
            (m_text.text, int usual) = s_types[(int)given.Type];
            int sound = usual;
            // The effect's sound replaces the usual one even when it can't be read: TryParse then
            // sets 0, so a tune-up's 51 gives way to silence.
            if (given.Effect is { } work)
                _ = int.TryParse(work.effectSe, out sound);
            if (sound > 0) // work can be silent
                SoundUtility.PlayMenuSE(sound);
        }
        MenuUtility.LoadIconSprite(m_image_item, given.Target, IconSpriteType.Large);
        // The photos count as a full set or not at all: one for each image and none null.
        bool has_own = given.Photos.Length == m_image_own.Length && Array.TrueForAll(given.Photos, static photo => photo is not null);
        m_obj_own.SetActive(has_own);
        if (has_own)
            for (int i = 0; i < m_image_own.Length; i++)
                m_image_own[i].Sprite = given.Photos[i];
        // With own photos the -1 switches the category pictures off; pictures named by an effect
        // are loaded all the same.
        ShowPhotos(given.Type, given.Effect, has_own ? -1 : given.DressupCategory);
        for (int i = 0; i < m_image_key.Count; i++)
        {
            // Every slot is hidden first, so one without a key doesn't show the picture it had in
            // the layout. Keys beyond the slots are ignored.
            m_image_key[i].OrNull()?.GameObject.SetActive(false);
            if (i < given.Keys.Count)
                MenuUtility.LoadIconSprite(m_image_key[i], given.Keys[i], IconSpriteType.Large);
        }
    }

    private void ShowPhotos(CutinType type, ExecuteCustomizeEffectData? effect, int dressup_category)
    {
        // The integer division drops the last digit: category 23 becomes 20, so a mesh gets
        // "Dress_UP_Mesh_20_", with 1 added for before and 2 for after.
        string work = $"Dress_UP_{(type == CutinType.Mesh ? "Mesh_" : "")}{dressup_category / 10 * 10}_"; // all cuts share theirs
        string[] names =
            effect is not null ? [effect.beforeEffectImage, effect.afterEffectImage]
            : dressup_category > 0 ? [work + 1, work + 2]
            : ["", ""];
        // There are two names, so the scene may list at most two images here.
        for (int i = 0; i < m_image_photo.Count; i++)
        {
            m_image_photo[i].OrNull()?.GameObject.SetActive(false);
            if (names[i].Length > 0)
                MenuUtility.LoadPhotoSprite(m_image_photo[i], names[i]);
        }
    }

    protected override void OnUpdate()
    {
        if (m_scene_object is null)
            return;
        float time = m_animator.GetState(0).NormalizedTime;
        // Not a test for equality, since a frame can jump past the middle. If it even jumps past
        // the end, the middle callback still runs before the closing below.
        if (time >= 0.5f)
        {
            m_on_animetion_middle?.Invoke();
            m_on_animetion_middle = null;
        }
        if (time < 1)
            return;
        m_scene_object.CloseBehindPicture();
        // Forgotten at once, so that later frames don't close the scene a second time.
        m_scene_object = null;
    }

    protected override void OnDestroyed()
    {
        // OnInitializeEnd switches this object on when it has put the photos in, so its state
        // tells whether there are sprites to release.
        if (m_obj_own.ActiveSelf)
            foreach (Image photo in m_image_own)
                photo.Sprite.Dispose();
        // Comes last, when the photos are already released, so the callback must not use them.
        m_on_finished?.Invoke();
    }
}
