/*
 * Lets the player pick a kit by turning a table of boxes with a swipe, an arrow or a tap.
 * LoadPictures and CaptureTable must have run before updateView, which needs their sprites and
 * resting places. Turn moves the boxes along an ellipse-like path for a few frames, then changes
 * m_select_index and lets updateView put each box back on its own place with the next sprite. Box
 * i therefore rests at place i, and only the pictures move on. While a turn runs,
 * m_flag_enable_change blocks further input.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>The turning table: place 0 stands in front, place i shows the i-th kit after the chosen one.</summary>
public sealed partial class MenuPitboxSelectKit
{
    private const int AnimationFrame = 10,
        TURN_LAYER = 1,
        PLACE_ON_LEFT = 3,
        STEPS_OF_TURN = 8;
    private const float ALPHA_ACTIVE = 1,
        ALPHA_NOT_ACTIVE = 0.6f;
    /// <summary>
    /// Angle of each place on the path used by getTargetPos: front 270, side 0, back 90, left 180.
    /// </summary>
    private static readonly float[] DegList = [270, 0, 90, 180];

    [SceneData]
    private Image[] m_obj_kit = [];

    [SceneData]
    private Image m_kit_inner_box = null!;

    private readonly List<Sprite?> m_kit_outer_image = [],
        m_kit_inner_image = [];
    /// <summary>
    /// The resting layout, indexed by place. Still empty means not captured yet, and OnUpdate then
    /// ignores swipes.
    /// </summary>
    private Vector3[] m_pos_kit_image = [],
        m_scale_kit_image = [];
    private int m_select_index;
    /// <summary>
    /// False from the start of Turn until its last step, so two turns cannot move the boxes at
    /// once.
    /// </summary>
    private bool m_flag_enable_change = true;

    /// <summary>One swipe, however long, turns the table by one box.</summary>
    private bool m_is_swiped;

    private IEnumerator LoadPictures()
    {
        const string MENU_ICON = "Assets/Data/Bundle/xxxxx/Menu/Icon",
            KIT = "Assets/Data/Bundle/xxxxx/Kit";
        (AssetBundleFileRequest<Sprite>? outer, AssetBundleFileRequest<Sprite>? inner)[] loads =
        [
            .. KIT_ID_LIST.Select(id =>
                (
                    m_scene_object.LoadFromAssetBundle<Sprite>(MENU_ICON, $"Texture/Large/{id}.png"),
                    m_scene_object.LoadFromAssetBundle<Sprite>(
                        KIT,
                        string.Create(CultureInfo.InvariantCulture, $"{id % 100000 / 100:D3}/Materials/{id}.png")
                    )
                )
            ),
        ];
        // A request that is null counts as done, so a missing picture cannot hold up the wait.
        while (Array.Exists(loads, static load => load.outer is { is_completed: false } || load.inner is { is_completed: false }))
            yield return null;
        // Null results are added too. Both lists must keep the order of KIT_ID_LIST, because
        // m_select_index is used on all three.
        m_kit_outer_image.AddRange(loads.Select(static load => load.outer?.asset));
        m_kit_inner_image.AddRange(loads.Select(static load => load.inner?.asset));
    }

    private void CaptureTable()
    {
        // Call this while the boxes stand at rest; captured in mid-turn, the shifted places would
        // become the new layout.
        m_pos_kit_image = [.. m_obj_kit.Select(static kit => kit.Transform.LocalPosition)];
        m_scale_kit_image = [.. m_obj_kit.Select(static kit => kit.Transform.LocalScale)];
    }

    /// <summary>The lower a box stands, the nearer it is.</summary>
    private void SortByDepth()
    {
        // Each box in turn becomes the last sibling, so the lowest one ends up last and is drawn
        // over the others.
        foreach (Image kit in m_obj_kit.OrderByDescending(static kit => kit.Transform.LocalPosition.Y))
            kit.Transform.SetAsLastSibling();
    }

    private void updateView()
    {
        for (int i = 0; i < m_obj_kit.Length; i++)
        {
            Image kit = m_obj_kit[i];
            kit.Transform.LocalPosition = m_pos_kit_image[i];
            kit.Transform.LocalScale = m_scale_kit_image[i];
            kit.Alpha = ALPHA_ACTIVE;
            // Wraps around the list, so the boxes after the last kit show the first ones again.
            kit.Sprite = m_kit_outer_image[(m_select_index + i) % KIT_ID_LIST.Length];
            // While building a kit only the front box is seen.
            kit.Enabled = m_scene_type != SceneType.PitboxBuildKit || i == 0;
        }
        SortByDepth();
        FollowTurn(0, 0);
        m_kit_inner_box.Sprite = m_kit_inner_image[m_select_index];
        m_text_kit_name.Text = "TEXT_ID_SELECT_MACHINE_NAME_" + SelectedKit;
        m_text_kit_description.Text = "TEXT_ID_SELECT_MACHINE_DESICRIPTION_" + SelectedKit;
        m_text_caution.GameObject.SetActive(SelectedKit == HEAVY_KIT);
    }

    private bool IsChoosing => m_scene_type is SceneType.RacerCreateSelectKit or SceneType.PitboxSelectKit;

    protected override void OnUpdate()
    {
        // Stays set while the finger is down and is cleared on release, which allows the next
        // swipe.
        m_is_swiped &= CommonInput.IsInput();
        if (m_is_swiped || !m_flag_enable_change || m_pos_kit_image.Length == 0 || !IsChoosing)
            return;
        // A flick to the left brings the next kit to the front, one to the right the previous.
        int step = CommonInput.GetDigitalCrossFlick() switch
        {
            CommonInput.DigitalCrossFlick.LEFT => 1,
            CommonInput.DigitalCrossFlick.RIGHT => -1,
            _ => 0,
        };
        // The raycast is made only when there really was a flick.
        if (step == 0 || IsUnderDialog())
            return;
        m_is_swiped = true;
        changeMachine(step);
    }

    private static bool IsUnderDialog() =>
        UIRaycastWrapper.GetCurrentTouchRaycast(push_timing: false) is [{ } top, ..]
        && DialogRoot.GetInstance.OrNull() is { } dialogs
        && top.Transform.IsChildOf(dialogs.Transform);

    public void OnClickedButtonArrow(int step)
    {
        if (m_flag_enable_change)
            changeMachine(step);
    }

    /// <summary>The chosen box tells what is in it; one beside or behind it comes to the front.</summary>
    public void OnClickedBox(int place)
    {
        if (m_is_swiped || !m_flag_enable_change || !IsChoosing)
            return;
        // The step is the place itself, so the box behind (2) makes a half turn. The one on the
        // left (3) would go the long way round and is turned by -1 instead.
        if (place == 0)
            OnClickedButtonDetail();
        else
            changeMachine(place == PLACE_ON_LEFT ? -1 : place);
    }

    private void changeMachine(int step)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Home_Boxing_BoxSlide);
        StartRoutine(Turn(step));
    }

    /// <summary>Each box moves on to its neighbour's place around the table, and pales on the way.</summary>
    private IEnumerator Turn(int step)
    {
        m_flag_enable_change = false;
        int count = m_obj_kit.Length;
        // Draws frames 1 to 9; the tenth would be the resting state, which updateView sets
        // exactly.
        for (int frame = 1; frame < AnimationFrame; frame++)
        {
            // Alpha is full at both ends and lowest halfway: a share of 0.5 gives |2 * 0.5 - 1| =
            // 0, hence 0.6.
            float share = Easing.Sinusoidal.InOut(frame, 0, 1, AnimationFrame),
                alpha = float.Lerp(ALPHA_NOT_ACTIVE, ALPHA_ACTIVE, Math.Abs(2 * share - 1));
            for (int i = 0; i < count; i++)
            {
                // With 4 boxes and step 1, box 0 goes to place 3 and box 1 to place 0. Adding
                // count keeps the value from going below zero.
                int target = (count + i - step) % count;
                float from = DegList[i],
                    to = DegList[target];
                // A forward turn must run through falling angles. Box 1 goes from 0 to 270, which
                // becomes -90, the same point reached the short way.
                if (step > 0 && from < to)
                    to -= 360;
                // Backwards the angles must rise: box 0 goes from 270 to 0, which becomes 360.
                if (step < 0 && to < from)
                    to += 360;
                Image kit = m_obj_kit[i];
                kit.Transform.LocalPosition = getTargetPos(float.Lerp(from, to, share));
                kit.Transform.LocalScale = Vector3.Lerp(m_scale_kit_image[i], m_scale_kit_image[target], share);
                kit.Alpha = alpha;
            }
            SortByDepth();
            FollowTurn(step, share);
            yield return null;
        }
        // The index changes only now, since FollowTurn counts from the old one during the turn.
        m_select_index = (m_select_index + step + KIT_ID_LIST.Length) % KIT_ID_LIST.Length;
        m_flag_enable_change = true;
        updateView();
    }

    /// <summary>What else shows which kit stands in front. It has two rounds, so that each way has room.</summary>
    private void FollowTurn(int step, float share)
    {
        // Going back from kit 0 starts at the same pose one round later, so the animation time
        // does not fall below zero. With four kits it runs from 4/8 down towards 3/8.
        int from = step < 0 && m_select_index == 0 ? KIT_ID_LIST.Length : m_select_index;
        m_animator.OrNull()?.Play("SelectKit_Turn", TURN_LAYER, (from + step * share) / STEPS_OF_TURN);
    }

    /// <summary>On a way through all four places: a box leaves and reaches them without a jump.</summary>
    private Vector3 getTargetPos(float degrees)
    {
        Vector3 front = m_pos_kit_image[0],
            side = m_pos_kit_image[1],
            back = m_pos_kit_image[2];
        (float sin, float cos) = MathF.SinCos(degrees * MathF.PI / 180);
        // At 270 degrees this gives the front place, at 90 the height of the back one, at 0 the
        // side, and at 180 the side mirrored about the front's X. The sin * sin term bends the
        // path so that it meets the side's own height, which need not lie midway between front and
        // back.
        return new Vector3(
            front.X + (side.X - front.X) * cos,
            side.Y + sin * (back.Y - front.Y) / 2 + sin * sin * ((front.Y + back.Y) / 2 - side.Y),
            0
        );
    }
}
