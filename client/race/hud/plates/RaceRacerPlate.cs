/*
 * Holds the parts of a racer's plate and the shared steps that fill them. Make creates it from a
 * template, stores its list index, hides parts through HideAll and starts the entrance animation;
 * the Show methods then turn parts on as the list needs. OnUpdate watches the animation and raises
 * OnEndAnimation once. The plate owns the texture in m_picture and destroys it in OnDestroyed,
 * unless it is a copy, which holds none.
 */
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Race;

/// <summary>One racer in a list, before a race or after it. Each kind of list shows other things of it.</summary>
public sealed partial class RaceRacerPlate : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/RacerPlate",
        TEMPLATE_PATH_SEASON = "Race/RaceHUD/RaceResultHUD/SeasonPlate";

    [SceneData]
    private Animator m_animator = null!;

    /// <summary>
    /// Two templates fill this class, so a part may be null; code that touches one must allow for
    /// that.
    /// </summary>
    [SceneData]
    private GameObject? m_is_player,
        m_new_record,
        m_time_layout,
        m_potential_layout,
        m_average_speed_obj,
        m_time_ranking_obj,
        m_go_wins_plate;

    [SceneData]
    private RectTransform? m_racer_class_node,
        m_trophy;

    [SceneData]
    private Label? m_racer_name,
        m_machine_name,
        m_result_time,
        m_retire_reason,
        m_potential_text,
        m_times_text,
        m_racer_point_text,
        m_mile_point_text,
        m_race_order_text;

    [SceneData]
    private Label? m_average_speed_text,
        m_text_wins_plate,
        m_text_gap;

    [SceneData]
    private Image? m_my_plate;

    [SceneData]
    private UIImageContainer? m_rank_image,
        m_lane_no_image;

    [SceneData]
    private Button? m_preview_button,
        m_detail_button,
        m_invite_button;

    [SceneData]
    private RawImage? m_image_machine;

    [SceneData]
    private GameObject? m_obj_trophy;

    /// <summary>Lies over a place that was never reached.</summary>
    [SceneData]
    private GameObject? m_obj_none;

    private int m_list_index;
    private bool m_has_entered;

    /// <summary>Goes with the plate.</summary>
    private Texture? m_picture;

    /// <summary>The plate stands; with its place in the list.</summary>
    public event Action<int>? OnEndAnimation;

    /// <summary>
    /// Null means that the template gave no plate. HideAll has to run before the callers' Show
    /// methods, or it would blank what they filled in. A copy differs here in making no sound.
    /// </summary>
    private static RaceRacerPlate? Make(string path, BaseParams place, bool is_copy = false)
    {
        if (Widget.Make<RaceRacerPlate>(path, place.Parent) is not { } plate)
            return null;
        plate.m_list_index = place.ListIndex;
        plate.HideAll();
        plate.m_animator.PlayNow("Result_In");
        if (!is_copy)
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_ResultWindow);
        return plate;
    }

    /// <summary>
    /// Parts listed here stay off until a later call wakes them. Parts missing here, such as
    /// m_obj_none or m_result_time, keep the template's state unless other code sets them both on
    /// and off.
    /// </summary>
    private void HideAll()
    {
        foreach (GameObject? part in (GameObject?[])[m_is_player, m_time_layout, m_new_record, m_potential_layout, m_go_wins_plate])
            part?.SetActive(false);
        foreach (
            Component? part in (Component?[])
                [
                    m_racer_class_node,
                    m_racer_name,
                    m_my_plate,
                    m_machine_name,
                    m_rank_image,
                    m_lane_no_image,
                    m_times_text,
                    m_racer_point_text,
                    m_mile_point_text,
                    m_race_order_text,
                    m_text_gap,
                    m_preview_button,
                    m_detail_button,
                    m_invite_button,
                ]
        )
            part.Hide();
    }

    /// <summary>
    /// The event comes from an update, not from Make, so a caller can still subscribe after
    /// Instantiate returns.
    /// </summary>
    protected override void OnUpdate()
    {
        if (m_has_entered || !m_animator.HasEnded())
            return;
        m_has_entered = true;
        OnEndAnimation?.Invoke(m_list_index);
    }

    public Animator getAnimator() => m_animator;

    public void SetInviteButtonVisible(bool is_visible) => m_invite_button.SetActive(is_visible);

    private void ShowMachineName(string name)
    {
        m_machine_name.Show(name);
        m_machine_name.OrNull()?.Transform.Parent?.GameObject.GetComponent<TextName>()?.UpdateView();
    }

    private void ShowPicture(Texture? picture, bool is_copy = false)
    {
        // A copy draws the texture without keeping it; otherwise both plates would destroy the
        // same one. Ownership is taken even when no image can show it, so the texture still goes
        // with the plate.
        m_picture = is_copy ? null : picture;
        if (!m_image_machine.IsAlive() || picture is null)
            return;
        m_image_machine.Texture = picture;
        m_image_machine.GameObject.SetActive(true);
    }

    protected override void OnDestroyed() => Destroy(m_picture);

    private void ShowRating(int total_status)
    {
        m_potential_layout?.SetActive(true);
        // 12345 becomes 12,345 and 0 stays 0; the separator follows the current culture.
        m_potential_text.Show(total_status.ToString("#,0"));
    }

    private void ShowClass(string racer_class)
    {
        if (m_racer_class_node == null || racer_class.Length == 0)
            return;
        m_racer_class_node.GameObject.SetActive(true);
        // The scale below divides by the emblem's size, so an emblem without width or height is
        // left unscaled.
        if (
            ClassLayout.Instantiate(new ClassLayout.Arg(racer_class, m_racer_class_node)) is not { } emblem
            || emblem.RectTransform is not { } node
            || node.Rect is not { Width: > 0, Height: > 0 } size
        )
            return;
        // A 60 by 30 node and a 120 by 40 emblem give 0.5 and 0.75: the emblem fills the node
        // without keeping its proportions.
        node.LocalScale = new System.Numerics.Vector3(
            m_racer_class_node.Rect.Width / size.Width,
            m_racer_class_node.Rect.Height / size.Height,
            1
        );
    }

    private void ShowRacer(UserDisplayData display, bool is_own, string racer_class)
    {
        ShowClass(racer_class);
        if (is_own)
            m_is_player?.SetActive(true);
        m_obj_trophy?.SetActive(display.trophyId is > 0 and not Item.DEFAULT_ITEM_NPC_TROPHY_ID); // an empty square is worse than none
        if (m_my_plate != null)
        {
            m_my_plate.GameObject.SetActive(true);
            ItemSprites.LoadMyPlate(m_my_plate, display.myPlateId, IconSpriteType.Large);
        }
        if (m_trophy == null)
            return;
        // A TrophyPlate that already stands as the first child is reused, so a second one is not
        // stacked on it.
        if (m_trophy.ChildCount > 0 && m_trophy.GetChild(0).GameObject.GetComponent<TrophyPlate>() is { } known)
        {
            known.ChangeInfo(display.trophyId);
            known.GameObject.SetActive(true);
        }
        else
            TrophyPlate.Instantiate(new TrophyPlate.Arg(display.trophyId, m_trophy));
    }
}
