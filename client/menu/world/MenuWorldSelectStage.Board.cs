/*
 * Lays the selected map's stages and routes out as icons on a board of cells and moves its two
 * scroll views. SetupStageIcon fills the icons and measures the board into m_scroll_size_max, on
 * which all scrolling rests, so it has to run before any scroll call. UpdateView fills the parts
 * around the board: name, background, challenge plate, bonuses and buttons. As long as the manager
 * holds state from before a race, stages and challenges are drawn from it, so that the changes can
 * be played afterwards.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// The board with its stages, measured in cells; high boards scroll, and the picture behind follows more slowly.
public sealed partial class MenuWorldSelectStage
{
    public static readonly float GridSizeWidth = 64,
        GridSizeHeight = 50;

    /// <summary>Rows at which the background has gone all its way, and up to which nothing scrolls.</summary>
    public const int GideSizeMax = 80,
        GideSizeScrollEnable = 16;
    /// <summary>
    /// 16 rows of 50, so 800. A lower board is stretched to this height and doesn't scroll.
    /// </summary>
    private static float LowestBoard => GideSizeScrollEnable * GridSizeHeight;

    [SceneData]
    private Label m_text_map_name = null!;

    [SceneData]
    private RectTransform m_obj_challenge = null!;

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private RectTransform m_obj_base_stage = null!;

    [SceneData]
    private RectTransform m_obj_stage_icon = null!;

    [SceneData]
    private RectTransform m_obj_route_icon = null!;

    [SceneData]
    private Image m_image_background = null!;

    [SceneData]
    private ScrollView m_scroll_stage = null!;

    [SceneData]
    private ScrollView m_scroll_background = null!;

    [SceneData]
    private GameObject m_obj_event = null!;

    [SceneData]
    private GameObject m_obj_mission = null!;
    /// <summary>
    /// Height of the board in the units of SizeDelta: 0 until SetupStageIcon has run, and at least
    /// LowestBoard afterwards.
    /// </summary>
    private float m_scroll_size_max;

    /// <summary>From the lower left corner of the board.</summary>
    public static Vector2 PlaceOf(RaceWorldStagePositionMaster at) => new((at.posX - 0.5f) * GridSizeWidth, (at.posY - 1) * GridSizeHeight);

    private IEnumerable<MenuWorldStageIcon> Icons =>
        m_obj_stage_icon.Children.Select(static child => child.GameObject.GetComponent<MenuWorldStageIcon>()).OfType<MenuWorldStageIcon>();

    /// <summary>
    /// Null for a stage that has no icon, so callers have to check.
    /// </summary>
    private MenuWorldStageIcon? GetStageIcon(int stage_id) => Icons.FirstOrDefault(icon => icon.StageId == stage_id);

    private void SetupStageIcon()
    {
        if (m_manager is null)
            return;
        // Counts the icons filled so far, which is also the index of the next child to reuse.
        int used = 0;
        float highest = 0;
        int time_attack = MenuWorldManager.GetTimeAttackData(m_manager.SelectMapData)?.raceWorldStageId ?? 0;
        foreach (RaceWorldStageMaster row in m_manager.SelectMapStageMaster ?? [])
        {
            if (MasterDataHolder.RaceWorldStagePosition?.GetData(row.raceWorldStageId) is not { } place)
                continue;
            // Taken before the check for the player's data, so that stages not yet in the list
            // still count towards the height.
            highest = Math.Max(highest, place.posY);
            if (
                (m_manager.PrevRaceStageDataList ?? m_manager.StageList)?.Find(one => one.raceWorldStageId == row.raceWorldStageId)
                is not { } stage
            )
                continue;
            bool is_time_attack = time_attack == row.raceWorldStageId;
            // Children are reused in order. The listener is added only when an icon is made; a
            // reused one just gets new data.
            if (
                used < m_obj_stage_icon.ChildCount
                && m_obj_stage_icon.GetChild(used).GameObject.GetComponent<MenuWorldStageIcon>() is { } icon
            )
                icon.ChangeInfo(stage, is_time_attack);
            else
            {
                var arg = new MenuWorldStageIcon.Arg(stage, is_time_attack, m_obj_stage_icon);
                arg.OnSelected.AddListener(chosen => OnSelectStage(chosen));
                MenuWorldStageIcon.Instantiate(arg);
            }
            // Reached only by rows that got an icon, so skipped rows leave no gap among the
            // children.
            used++;
        }
        // Icons left over from a map with more stages must not stay visible.
        CellGrid.HideFrom(m_obj_stage_icon, used);

        // One row is added above the highest stage. With the highest at row 20 the board is 1050
        // high and scrolls; at row 9 it would be 500, is raised to 800 and stands still.
        m_scroll_size_max = Math.Max((highest + 1) * GridSizeHeight, LowestBoard);
        m_scroll_stage.Enabled = m_scroll_background.Enabled = m_scroll_size_max > LowestBoard;
        m_scroll_background.Leader = m_scroll_stage;
        if (m_obj_base_stage.GetComponent<SizeFitter>() is { } fitter)
            fitter.Enabled = false; // its height is a matter of rows
        m_obj_base_stage.SizeDelta = m_obj_base_stage.SizeDelta with { Y = m_scroll_size_max };
        m_obj_base_stage.GameObject.SetActive(true);
    }

    private void SetupRouteIcon()
    {
        int used = 0;
        // Without a manager the sequence is empty, and the icons left from before are all hidden.
        foreach (
            RaceWorldStageRouteMaster route in (m_manager?.SelectMapStageMaster ?? []).SelectMany(static row =>
                MenuWorldManager.GetStageRouteMaster(row.raceWorldStageId) ?? []
            )
        )
        {
            if (
                used < m_obj_route_icon.ChildCount
                && m_obj_route_icon.GetChild(used).GameObject.GetComponent<MenuWorldRouteIcon>() is { } icon
            )
                icon.ChangeInfo(route);
            else
                MenuWorldRouteIcon.Instantiate(new MenuWorldRouteIcon.Arg(route, m_obj_route_icon));
            used++;
        }
        CellGrid.HideFrom(m_obj_route_icon, used);
    }

    /// <summary>The map may have closed, or a bonus begun.</summary>
    protected override void OnNewHour()
    {
        if (m_manager?.CheckActiveEvent() == true)
            m_manager.RequestWorldMapList(_ =>
            {
                // The answer may come after this object has been destroyed.
                if (IsDestroyed)
                    return;
                UpdateView();
                m_manager.OnDayShown();
            });
    }

    private void UpdateView()
    {
        if (m_manager?.SelectMapData is not { } map)
            return;
        m_text_map_name.Text = MenuUtility.GetWorldMapNameText(map.raceWorldMapId);
        MenuUtility.LoadSprite(m_image_background, MenuWorldSelectMap.BUNDLE_WORLD, "Texture/", map.backgroundImageId);
        // The number from before the race, where there is one: the plate's clear animation counts
        // up from it later.
        RaceWorldStageProgress? challenges = (
            m_manager.PrevRaceMapDataList?.Find(one => one.raceWorldMapId == map.raceWorldMapId) ?? map
        ).stageChallengeProgress;
        if (ChallengePlate is { } plate)
            plate.ChangeInfo(challenges, m_manager.SelectMapChallengeMaster);
        else
            MenuWorldChallengePlate.Instantiate(
                new MenuWorldChallengePlate.Arg(challenges, m_manager.SelectMapChallengeMaster, m_obj_challenge)
            );
        m_obj_buff.ShowBuffs(m_manager.GetActiveBuffList(true));
        m_obj_event.SetActive(map is { informationEventId: >= 1, worldType: WORLD_TYPE_EVENT });
        m_obj_mission.SetActive(map.missionCampaignId > 0);
    }

    /// <summary>
    /// Null until UpdateView has made the plate, which is then reused for other maps.
    /// </summary>
    private MenuWorldChallengePlate? ChallengePlate => m_obj_challenge.FirstChild<MenuWorldChallengePlate>();

    // Scrolling: 0 is the lower end.

    private float GetScrollPos(int stage_id)
    {
        // Also keeps the divisor below from being 0, for a board no higher than one row.
        if (MasterDataHolder.RaceWorldStagePosition?.GetData(stage_id) is not { } place || m_scroll_size_max <= GridSizeHeight)
            return 1;
        // On a board 1050 high, row 10 gives 500 / 1000 = 0.5 and row 20 gives 1, unless the stage
        // lies in the lower half of the first view.
        float height = place.posY * GridSizeHeight;
        // For a stage in the lower half of the first view nothing moves: it would cut off the stages below.
        return height < m_scroll_stage.RectTransform!.Rect.Height / 2 ? 0 : Math.Clamp(height / (m_scroll_size_max - GridSizeHeight), 0, 1);
    }

    private float ScrollPosition
    {
        get => m_scroll_stage.NormalizedPosition.Y;
        set
        {
            m_scroll_stage.NormalizedPosition = m_scroll_stage.NormalizedPosition with { Y = value };
            // Called here so that the background follows moves made by code as well.
            OnChangeScroll();
        }
    }

    private IEnumerator SetupScrollPos(int target_stage_id, int move_count, Action on_finished)
    {
        yield return null; // the board takes its height
        // A board that doesn't scroll, or no stage to go to, rests at the lower end.
        if (!m_scroll_stage.Enabled || target_stage_id <= 0)
            ScrollPosition = 0;
        else
        {
            // From 0.2 to 0.8 in 15 steps makes 0.04 a frame. With a move_count of 0 the step goes
            // unused and the board jumps straight to the target.
            float target = GetScrollPos(target_stage_id),
                step = (target - ScrollPosition) / move_count;
            for (int i = 0; i < move_count; i++)
            {
                ScrollPosition += step;
                yield return null;
            }
            // Removes the rounding error gathered by the steps.
            ScrollPosition = target;
        }
        // Called on both paths, since callers wait for it.
        on_finished();
    }

    public void OnChangeScroll()
    {
        if (m_scroll_size_max <= LowestBoard)
            return;
        // The share of its way the background may go: a board of 80 rows gives 3200 / 3200 = 1,
        // one of 48 rows 1600 / 3200 = 0.5. Higher boards are held at 1 below.
        float way = (m_scroll_size_max - LowestBoard) / ((GideSizeMax - GideSizeScrollEnable) * GridSizeHeight);
        // The stage position is clamped first, so that scrolling past an end doesn't carry the
        // background along.
        m_scroll_background.NormalizedPosition = m_scroll_background.NormalizedPosition with
        {
            Y = Math.Clamp(m_scroll_stage.NormalizedPosition.Y, 0, 1) * Math.Min(1, way),
        };
    }
}
