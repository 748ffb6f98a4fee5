/*
 * Presents one featured item with name, stars and animation, then hands a picture of it to the
 * caller. ChangeInfo loads the name first, then all machine pictures if the item is a body; if one
 * of them is missing, or for any other item, it takes the icon. Both ways go through Choose, which
 * switches between the two layouts, and Play, which runs sound, animation and callbacks. The name
 * and the resulting picture travel between these steps in m_sprite_name and m_result_sprite_parts,
 * so one item should be finished before the next begins.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One featured item of the announcement: a body on a whole machine where the campaign has pictures of it, anything else by its
/// icon.</summary>
public sealed class MenuGashaNotificationDemoParts : Component
{
    private const string STATE_MACHINE = "Demo2",
        STATE_PARTS = "Demo2_Parts";

    /// <summary>Which of the machine's pictures stands for it later.</summary>
    private const int RESULT_PICTURE = 2;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator_machine = null!;

    [SceneData]
    private Animator m_animator_parts = null!;

    [SceneData]
    private GameObject m_obj_machine = null!;

    [SceneData]
    private GameObject m_obj_parts = null!;

    [SceneData]
    private Image m_image_name_machine = null!;

    [SceneData]
    private Image m_image_name_parts = null!;

    [SceneData]
    private Image[] m_image_machine_list = [];

    [SceneData]
    private Image m_image_parts = null!;

    [SceneData]
    private Image[] m_image_rarity_list_machine = [];

    [SceneData]
    private Image[] m_image_rarity_list_parts = [];

    [SceneData]
    private Sprite[] m_sprite_rarity_list = [];
    /// <summary>
    /// ShowMachine or ShowParts sets the result just before Play; Choose reads the name.
    /// </summary>
    private Sprite? m_result_sprite_parts,
        m_sprite_name;
    /// <summary>
    /// Raised before each machine picture is asked for and lowered by its answer, whether or not
    /// there was a picture.
    /// </summary>
    private int m_couter_load_image;

    /// <param name="on_finished">Gets the picture that stands for the item at the end of the announcement.</param>
    public void ChangeInfo(int campaign_id, PickupItem? pickup_item, Action? on_start, Action<Sprite?>? on_finished)
    {
        // Reads the field when it is called, so it hands over the picture that was chosen while
        // the loads ran.
        void Finish() => on_finished.SafeInvoke(m_result_sprite_parts);
        // No item, or an id below 1, ends the step at once: nothing is shown and on_start isn't
        // called.
        if (pickup_item is not { itemId: > 0 } item)
        {
            Finish();
            return;
        }
        int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.itemId);
        LoadName(parts_id, flag_re_appearance: true, () =>
        {
            // An empty image list must be sorted out here: LoadMachine would load nothing, keep
            // has_all true and show a machine without pictures.
            if (ItemID.GetSubCategory(parts_id) != Definitions.Item.SUB_CATEGORY_PARTS_BODY || m_image_machine_list.Length == 0)
                ShowParts(item, on_start, Finish);
            else
                LoadMachine(parts_id, campaign_id, has_all =>
                {
                    if (has_all)
                        ShowMachine(item, on_start, Finish);
                    else
                        ShowParts(item, on_start, Finish);
                });
        });
    }

    /// <summary>Some names have a second picture for their return. The item before still stands: it is seen with its own picture.</summary>
    private void LoadName(int parts_id, bool flag_re_appearance, Action on_loaded) =>
        MenuUtility.LoadGashaPartsNameCreativeSprite(image: null, parts_id, flag_re_appearance, sprite =>
        {
            if (this == null)
                return;
            // The picture for a return is tried first. If it is missing, the same method asks for
            // the ordinary one; the flag is false then, so a second miss is accepted and Choose
            // hides the name.
            if (sprite is null && flag_re_appearance)
            {
                LoadName(parts_id, flag_re_appearance: false, on_loaded);
                return;
            }
            m_sprite_name = sprite;
            on_loaded();
        });

    private void LoadMachine(int parts_id, int campaign_id, Action<bool> on_loaded)
    {
        // Shared by the callbacks of this call. One missing picture turns it false for good:
        // found, missing, found gives false, and the icon is shown instead.
        bool has_all = true;
        for (int i = 0; i < m_image_machine_list.Length; i++)
        {
            m_couter_load_image++;
            MenuUtility.LoadGashaMachineCreativeSprite(m_image_machine_list[i], parts_id, campaign_id, i, sprite =>
            {
                m_couter_load_image--;
                has_all &= sprite is not null;
            });
        }
        CoroutineHelper.StartStaticCoroutine(Wait());

        System.Collections.IEnumerator Wait()
        {
            while (m_couter_load_image > 0)
                yield return null;
            // The wait runs outside this object, which may have been destroyed meanwhile.
            if (this != null)
                on_loaded(has_all);
        }
    }

    private void ShowMachine(PickupItem item, Action? on_start, Action on_finished)
    {
        Choose(m_obj_machine, m_obj_parts, m_image_name_machine);
        MenuGashaTop.ShowStars(item.rarity, m_sprite_rarity_list, m_image_rarity_list_machine);
        // Index 2 is the third picture; with fewer than three images the result is null.
        m_result_sprite_parts = m_image_machine_list.ElementAtOrDefault(RESULT_PICTURE)?.Sprite;
        Play(m_animator_machine, STATE_MACHINE, OutGame_SE.Annoucement_Gasha_at_Biginning_Slide_Item, on_start, on_finished);
    }

    /// <summary>
    /// The layout is switched only when the icon has arrived, so the item before stays visible
    /// until then. A missing icon still plays the animation and gives null as the result.
    /// </summary>
    private void ShowParts(PickupItem item, Action? on_start, Action on_finished) =>
        MenuUtility.LoadIconSprite(m_image_parts, item.itemId, IconSpriteType.Large, icon =>
        {
            if (this == null)
                return;
            Choose(m_obj_parts, m_obj_machine, m_image_name_parts);
            MenuGashaTop.ShowStars(item.rarity, m_sprite_rarity_list, m_image_rarity_list_parts);
            m_result_sprite_parts = icon;
            Play(m_animator_parts, STATE_PARTS, OutGame_SE.Annoucement_Gasha_at_Biginning_Flash_Pop_Item, on_start, on_finished);
        });

    private void Choose(GameObject? shown, GameObject? hidden, Image name)
    {
        m_obj_base.SetActive(true);
        hidden.OrNull()?.SetActive(false);
        shown.OrNull()?.SetActive(true);
        if (m_sprite_name is not null)
            name.Sprite = m_sprite_name;
        // An item without a name picture hides the image; otherwise the name of the item before
        // would stay.
        name.GameObject.SetActive(m_sprite_name is not null);
    }

    private static void Play(Animator? animator, string state, int cue, Action? on_start, Action on_finished)
    {
        // Without an animator the step counts as finished, so the caller's sequence goes on,
        // without sound or on_start.
        if (!animator.IsAlive())
        {
            on_finished();
            return;
        }
        MenuUtility.WaitActiveObject(animator.GameObject, () =>
        {
            SoundUtility.PlayMenuSE(cue);
            animator.Play(state, 0);
            on_start.SafeInvoke();
            MenuUtility.WaitCount(1, () => MenuUtility.WaitAnimation(animator, state, 0, on_finished));
        });
    }
}
