using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.MapObject;

/// <summary>What the map consists of.</summary>
public sealed class MapProperty
{
    public TileMap? MapObject;
    public Transform? SymbolRoot,
        CachedRoot;
    public GameObject? SourceSymbol,
        InputRaycastTarget;

    /// <summary>1 = the map stays under the fingers.</summary>
    public float MoveSpeed = 1,
        ZoomSpeed = 1;
    public Func<SymbolData, bool>? FuncIsVisibleSymbol;
    public ServerMapProperty? ServerProperty;
}

/// <summary>How the map opens, and what its screen hears of it.</summary>
public sealed class SetupArgs
{
    public int InitLatitude,
        InitLongitude,
        InitZoom;
    public bool InitVisibleEmptySymbol;
    public ServerMapProperty? ServerProperty;
    public Action<bool>? OnInitialized;
    public Action<int, int>? OnChangeZoomLevel;
    public Action? OnStartOperation;
    public Action<int>? OnChangePrefecture;
    public Action<List<SymbolData>>? OnArroundSymbols,
        OnEmptySymbols;
    public Action? OnEmptySymbolsFailed;
    public Func<SymbolData, bool>? FuncIsVisibleSymbol;
}

/// <summary>The map of stations as a screen uses it: tiles, marks and fingers.</summary>
public sealed class MapObjectManager : Component, IScrollWheel
{
    public enum InitializeState : byte
    {
        Uninitialized,
        Initializing,
        MapInitialized,
        Initialized,
    }

    /// <summary>Places are looked up when the map has stood still for a moment.</summary>
    private sealed class RefreshBarrier
    {
        private const float kWaitTime = 0.5f;
        private float m_remaining_time;
        private bool m_is_reserve;

        public bool IsReserved => m_is_reserve;

        public void SetReserve(float wait_time = kWaitTime) => (m_is_reserve, m_remaining_time) = (true, wait_time);

        public bool Check()
        {
            if (!m_is_reserve || (m_remaining_time -= App.Current.Clock.Delta) > 0)
                return false;
            m_is_reserve = false;
            return true;
        }
    }

    private const float SECONDS_TO_REPEAT = 5;

    [SceneData]
    private TileMap m_map_object = null!;

    [SceneData]
    private RectTransform m_symbol_root = null!;

    [SceneData]
    private RectTransform m_cached_root = null!;

    [SceneData]
    private SymbolObject m_source_symbol = null!;
    private readonly MapProperty m_map_property = new();
    private readonly SymbolManager m_symbol_manager = new();
    private readonly MapCameraController m_camera_controller = new();
    private readonly RefreshBarrier m_refresh_barrier = new(),
        m_repetition = new(); // nobody waits for that one
    private SetupArgs m_args = new();
    private InitializeState m_initialize_state;
    private int m_current_zoom_level;
    private bool m_is_visible_official = true,
        m_is_visible_empty_symbol = true,
        m_is_start_untold;
    private Vector2 m_touched_at;

    public bool IsInitialized => m_initialize_state == InitializeState.Initialized;

    /// <summary>The marks of what is seen aren't all there yet.</summary>
    public bool IsFetching => !IsInitialized || m_refresh_barrier.IsReserved || m_symbol_manager.IsFetching;
    public bool IsVisibleEmptySymbol => m_is_visible_empty_symbol;
    public bool IsVisibleOfficialSymbol => m_is_visible_official;

    public bool Initialize(SetupArgs? args)
    {
        if (
            args is not { ServerProperty: { BaseUrl.Length: > 0, ZoomRange: { Count: >= 4 } zoom } server }
            || m_initialize_state != InitializeState.Uninitialized
            || !GeoCodeUtility.IsValidCoordinate(args.InitLatitude, args.InitLongitude)
            || zoom[0] <= 0
            || zoom.Take(4).Zip(zoom.Skip(1).Take(3)).Any(static pair => pair.First >= pair.Second)
            || args.InitZoom < zoom[0]
            || args.InitZoom > zoom[3]
        )
            return false;
        m_args = args;
        m_is_visible_empty_symbol = args.InitVisibleEmptySymbol;
        m_initialize_state = InitializeState.Initializing;
        m_map_property.MapObject = m_map_object;
        m_map_property.SymbolRoot = m_symbol_root;
        m_map_property.CachedRoot = m_cached_root;
        m_map_property.SourceSymbol = m_source_symbol.GameObject;
        m_map_property.InputRaycastTarget = m_map_object.GameObject;
        m_map_property.ServerProperty = server;
        m_map_property.FuncIsVisibleSymbol = args.FuncIsVisibleSymbol;
        StartRoutine(update_Setup());
        return true;
    }

    private IEnumerator update_Setup()
    {
        var entities = new EntityCollection();
        entities.InitialBuild(m_map_property);
        while (!entities.IsReady)
            yield return null;
        m_symbol_manager.Setup(
            m_map_property,
            new SymbolManager.SymbolProperty
            {
                EntityCollection = entities,
                IconCatalog = SymbolIconCatalog.Instance,
                OnArroundSymbols = m_args.OnArroundSymbols,
                OnEmptySymbols = m_args.OnEmptySymbols,
                OnEmptySymbolsFailed = m_args.OnEmptySymbolsFailed,
                OnSymbolFailed = () => m_repetition.SetReserve(SECONDS_TO_REPEAT),
            }
        );
        if (m_symbol_manager.IsErrorOnReady)
        {
            TearDown();
            m_args.OnInitialized?.Invoke(false);
            yield break;
        }
        m_symbol_manager.SetVisibleEmptySymbol(m_is_visible_empty_symbol);
        var camera = new MapCameraController.CameraParameter
        {
            CurrentLatitude = m_args.InitLatitude,
            CurrentLongitude = m_args.InitLongitude,
            CurrentZoom = m_args.InitZoom,
            CurrentLocation = GeoCodeUtility.ConvertCoordInt2Vector2d(m_args.InitLatitude, m_args.InitLongitude),
        };
        m_map_object.Begin(camera.CurrentLocation, camera.CurrentZoom);
        m_initialize_state = InitializeState.MapInitialized;
        while (!m_map_object.IsInitialized)
            yield return null;
        m_camera_controller.Setup(m_map_property, camera);
        m_camera_controller.IsMovable = true;
        m_current_zoom_level = m_camera_controller.CurrentZoomLevel;
        m_refresh_barrier.SetReserve(0);
        m_initialize_state = InitializeState.Initialized;
        m_args.OnInitialized?.Invoke(true);
    }

    protected override void OnUpdate()
    {
        if (!IsInitialized)
            return;
        if (m_camera_controller.Update())
        {
            m_symbol_manager.UpdateSymbolTransform();
            int level = m_camera_controller.CurrentZoomLevel;
            if (level != m_current_zoom_level)
                m_args.OnChangeZoomLevel?.Invoke(m_current_zoom_level, level);
            m_current_zoom_level = level;
        }
        if (m_camera_controller.IsOperating)
            m_refresh_barrier.SetReserve();
        TellStart();
        if (!m_refresh_barrier.Check() && !m_repetition.Check())
            return;
        m_symbol_manager.UpdateSymbol(GetCameraCurrentLocation(), m_camera_controller.CurrentParameter.CurrentZoom);
        m_args.OnChangePrefecture?.Invoke(GetNearestSymbol()?.prefectureCode ?? 0);
    }

    /// <summary>A touch on a mark opens what stands there; only when it moves the map instead, it counts as one on the map.</summary>
    private void TellStart()
    {
        if (m_camera_controller.IsStartOperation)
            (m_is_start_untold, m_touched_at) = (true, CommonInput.GetCanvasPosition());
        if (!m_camera_controller.IsOperating)
            m_is_start_untold = false;
        if (
            !m_is_start_untold
            || m_camera_controller.IsOnMark
                && Vector2.Distance(CommonInput.GetCanvasPosition(), m_touched_at) < InterfaceService.DragThreshold
        )
            return;
        m_is_start_untold = false;
        m_args.OnStartOperation?.Invoke();
    }

    public float CurrentZoom => m_camera_controller.CurrentParameter.CurrentZoom;

    /// <summary>Over marks too.</summary>
    public void OnScrollWheel(Vector2 amount)
    {
        if (IsInitialized && m_camera_controller.IsMovable)
            m_camera_controller.TurnWheel(amount.Y, App.Current.Input.WheelPosition);
    }

    public void MoveMap(int latitude, int longitude)
    {
        if (IsInitialized && GeoCodeUtility.IsValidCoordinate(latitude, longitude) && m_camera_controller.MoveTo(latitude, longitude))
            MapMoved();
    }

    public void MoveMapInterpolate(int latitude, int longitude)
    {
        if (
            IsInitialized
            && GeoCodeUtility.IsValidCoordinate(latitude, longitude)
            && m_camera_controller.MoveInInterpolate(latitude, longitude)
        )
            m_refresh_barrier.SetReserve();
    }

    public void MoveMapToSymbolCoord(int symbol_id)
    {
        if (GeoCodeUtility.GetSymbolCoord(symbol_id, out int latitude, out int longitude))
            MoveMap(latitude, longitude);
    }

    private void MapMoved()
    {
        m_symbol_manager.UpdateSymbolTransform();
        m_refresh_barrier.SetReserve();
    }

    public void StartMapZoom(float target_value, float interpolation_time)
    {
        if (IsInitialized)
            m_camera_controller.StartZoom(target_value, interpolation_time);
    }

    /// <summary>Asks what stands at these places, without showing them.</summary>
    public bool RequestSymbolList(List<int>? symbol_ids, out List<SymbolData>? reserved_list)
    {
        reserved_list = IsInitialized && symbol_ids is { Count: > 0 } ? m_symbol_manager.RequestSymbolList(symbol_ids) : null;
        return reserved_list is not null;
    }

    /// <param name="on_finished">The places, and whether the time ran out.</param>
    public bool RequestSymbolListWithCallback(
        List<int>? symbol_ids,
        Action<List<SymbolData>, bool> on_finished,
        int timeout_time = Const.TimeoutTime
    ) => RequestSymbolList(symbol_ids, out List<SymbolData>? list) && Follow(list!, on_finished, timeout_time);

    public bool RequestOfficialSymbolList(out List<SymbolData>? reserved_list)
    {
        reserved_list = IsInitialized ? m_symbol_manager.RequestOfficialSymbolList(GetCameraCurrentLocation()) : null;
        return reserved_list is not null;
    }

    public bool RequestOfficialSymbolListWithCallback(Action<List<SymbolData>, bool> on_finished, int timeout_time = Const.TimeoutTime) =>
        RequestOfficialSymbolList(out List<SymbolData>? list) && Follow(list!, on_finished, timeout_time);

    private bool Follow(List<SymbolData> list, Action<List<SymbolData>, bool> on_finished, int timeout_time)
    {
        StartRoutine(Wait());
        return true;

        IEnumerator Wait()
        {
            double start = App.Current.Clock.RealTime;
            while (list.Exists(static data => data.IsRequesting) && App.Current.Clock.RealTime - start < timeout_time)
            {
                if (!IsInitialized)
                    yield break;
                yield return null;
            }
            on_finished(list, App.Current.Clock.RealTime - start >= timeout_time);
        }
    }

    public bool RequestEmptySymbolList()
    {
        if (IsInitialized)
            m_symbol_manager.RequestEmptySymbolList();
        return IsInitialized;
    }

    public void RefreshSymbolObj()
    {
        if (IsInitialized)
            m_refresh_barrier.SetReserve();
    }

    public void SetVisibleEmptySymbol(bool is_visible)
    {
        if (!IsInitialized || m_is_visible_empty_symbol == is_visible)
            return;
        m_symbol_manager.SetVisibleEmptySymbol(m_is_visible_empty_symbol = is_visible);
        m_refresh_barrier.SetReserve();
    }

    public void SetVisibleOfficialSymbol(bool is_visible)
    {
        if (!IsInitialized || m_is_visible_official == is_visible)
            return;
        m_symbol_manager.SetVisibleOfficialSymbol(m_is_visible_official = is_visible);
        m_refresh_barrier.SetReserve();
    }

    public RectTransform? GetSymbolObjectTransform(int symbol_id) =>
        IsInitialized ? m_symbol_manager.GetSymbolObjectTransform(symbol_id) : null;

    public UgcSymbolMaster? GetNearestSymbol() => IsInitialized ? m_symbol_manager.GetNearestSymbol() : null;

    public SymbolData? GetCachedSymbolDataDirect(int symbol_id) =>
        IsInitialized ? m_symbol_manager.GetCachedSymbolDataDirect(symbol_id) : null;

    public void CollectVisibleSymbolData(List<SymbolData> result)
    {
        if (IsInitialized)
            m_symbol_manager.CollectVisibleSymbolData(result);
    }

    public Vector2d GetCameraCurrentLocation() => IsInitialized ? m_camera_controller.CurrentParameter.CurrentLocation : default;

    protected override void OnDestroyed()
    {
        if (m_initialize_state != InitializeState.Uninitialized)
            TearDown();
    }

    private void TearDown()
    {
        m_symbol_manager.Teardown();
        m_camera_controller.Teardown();
        m_is_visible_official = true;
        m_initialize_state = InitializeState.Uninitialized;
    }
}

/// <summary>The map's music: one part near, another from afar.</summary>
public static class MapBGMUtility
{
    private const int kBGMBlock_Start = 0,
        kBGMBlock_InNear = 1,
        kBGMBlock_OutFar = 2,
        MUSIC = 71,
        EVENT_MUSIC = 72;

    public static void PlayBGM()
    {
        int music = ServerMapProperty.IsEventTime() ? EVENT_MUSIC : MUSIC;
        if (SoundUtility.GetCurrentBgmID() != music || SoundUtility.GetCurrentBGMBlockIndex() != kBGMBlock_InNear)
            SoundUtility.PlayBGMWithBlock(music, kBGMBlock_Start);
    }

    public static void SetBGMBlockOnInitialized() => SoundUtility.SetBGMBlockIndex(kBGMBlock_InNear);

    public static void OnChangeZoomLevel(int prev_level, int next_level)
    {
        if (prev_level <= Const.ZoomRange.Level_1 && next_level >= Const.ZoomRange.Level_2)
            SoundUtility.SetBGMBlockIndex(kBGMBlock_InNear);
        else if (prev_level >= Const.ZoomRange.Level_2 && next_level <= Const.ZoomRange.Level_1)
            SoundUtility.SetBGMBlockIndex(kBGMBlock_OutFar);
    }
}
