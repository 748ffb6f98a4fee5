/*
 * Holds the map's centre and zoom and changes them by touch, wheel or order. It is a state
 * machine: m_check_input holds the step that Update runs, and each step, or a public method such
 * as MoveInInterpolate, sets the next one. A touch goes from waiting to handling, then perhaps to
 * the run-on, and back to waiting. Steps write to m_camera_parameter, whose flags tell Update
 * whether to redraw the map. Setup must come before Update, and after Teardown a new Setup is
 * needed. The three small classes below work out values from the time passed.
 */
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.MapObject;

/// <summary>Where the map looks. Fingers drag and pinch it, a drag runs on for a moment, and screens send it somewhere.</summary>
public sealed class MapCameraController
{
    /// <summary>
    /// StartOperation lasts from the update that sees the touch until the next step runs, so
    /// listeners see the start just once.
    /// </summary>
    public enum OperationType
    {
        NoOperating,
        StartOperation,
        Operating,
    }

    public struct CameraParameter
    {
        /// <summary>
        /// The same centre as CurrentLocation, in whole units. SetCenter keeps the two in step;
        /// whoever hands a parameter to Setup must do so too.
        /// </summary>
        public int CurrentLatitude,
            CurrentLongitude;
        public float CurrentZoom;
        public Vector2d CurrentLocation;
        /// <summary>
        /// Valid for one update: Update clears both before it runs the step.
        /// </summary>
        public bool IsChangedCoord,
            IsChangedZoom;
    }

    /// <summary>
    /// The wheel closes 0.35 of the remaining way at each update. From 10 to 10.5 that gives
    /// 10.175, then about 10.289, until less than LEAST_ZOOM is left and the zoom jumps to its
    /// target.
    /// </summary>
    private const float kMoveThreshold = 1,
        kZoomThreshold = 5,
        LEAST_ZOOM = 0.01f,
        WHEEL_STEP = 0.5f,
        WHEEL_PACE = 0.35f;
    private const int kMouseLeft = 0,
        kMouseRight = 1;
    private InputController m_input_controller = new();
    private CameraParameter m_camera_parameter;
    private MapProperty? m_map_property;
    private readonly CameraInertial m_camera_inertial = new();
    private readonly CameraTapZoom m_camera_tap_zoom = new();
    private CameraInterpolateMove? m_camera_interpolate_move;
    /// <summary>
    /// The corners of the allowed area in degrees; MoveCenter and the run-on clamp to them.
    /// </summary>
    private Vector2d m_least,
        m_most;
    /// <summary>
    /// m_wheel_zoom is where the wheel is heading, m_pinch_zoom the sum of a pinch; either may be
    /// ahead of CurrentZoom.
    /// </summary>
    private float m_zoom_min,
        m_zoom_max,
        m_wheel_zoom,
        m_pinch_zoom;
    private Vector2 m_wheel_position;
    private Action m_check_input;
    private OperationType m_operation_type;

    public MapCameraController() => m_check_input = update_InputWait;

    /// <summary>
    /// Also true while the map moves or zooms by itself, not just under a finger.
    /// </summary>
    public bool IsOperating => m_operation_type != OperationType.NoOperating;

    /// <summary>The touch began on a mark.</summary>
    public bool IsOnMark { get; private set; }
    public bool IsStartOperation => m_operation_type == OperationType.StartOperation;
    public CameraParameter CurrentParameter => m_camera_parameter;
    public int CurrentZoomLevel => getZoomLevel(m_camera_parameter.CurrentZoom);
    /// <summary>
    /// Turns only the player's touch on and off; journeys, timed zooms and the wheel don't ask for
    /// it.
    /// </summary>
    public bool IsMovable
    {
        get => m_input_controller.IsEnable;
        set
        {
            if (value)
                m_input_controller.Begin();
            else
                m_input_controller.End();
        }
    }

    /// <summary>
    /// Takes the parameter as it is and doesn't clamp it to the ranges.
    /// </summary>
    public void Setup(MapProperty map_property, CameraParameter parameter)
    {
        m_map_property = map_property;
        m_camera_parameter = parameter;
        List<int> range = map_property.ServerProperty!.MoveRange,
            zoom = map_property.ServerProperty.ZoomRange;
        m_least = GeoCodeUtility.ConvertCoordInt2Vector2d(range[Const.MoveRange.Latitude_Min], range[Const.MoveRange.Longitude_Min]);
        m_most = GeoCodeUtility.ConvertCoordInt2Vector2d(range[Const.MoveRange.Latitude_Max], range[Const.MoveRange.Longitude_Max]);
        m_zoom_min = zoom[Const.ZoomRange.Zoom_Start];
        m_zoom_max = zoom[Const.ZoomRange.Zoom_End];
        // Flags that came with the parameter are dropped, so the first Update draws only if
        // something really changes.
        m_camera_parameter.IsChangedCoord = false;
        m_camera_parameter.IsChangedZoom = false;
        m_operation_type = OperationType.NoOperating;
        m_camera_interpolate_move = null;
        // Made anew, because Teardown disposes the old one.
        m_input_controller = new InputController();
        // Input is ignored while something outside the map is selected in the interface. Without a
        // raycast target, every touch counts as one on the map.
        if (map_property.InputRaycastTarget is not null)
            m_input_controller.SetIsIgnoreInputFunction(() =>
                App.Current.Interface.Selected.OrNull() is { } selected && !IsOnMap(selected)
            );
        m_check_input = update_InputWait;
    }

    public void Teardown()
    {
        m_check_input = update_InputWait;
        m_input_controller.Dispose();
        m_map_property = null;
        m_camera_interpolate_move = null;
    }

    /// <summary>True when the view has changed.</summary>
    public bool Update()
    {
        // The order matters: clear the flags, run the step, then draw once for all that it
        // changed.
        m_camera_parameter.IsChangedCoord = m_camera_parameter.IsChangedZoom = false;
        m_check_input();
        if (m_camera_parameter is { IsChangedCoord: false, IsChangedZoom: false })
            return false;
        m_map_property!.MapObject!.UpdateMap(m_camera_parameter.CurrentLocation, m_camera_parameter.CurrentZoom);
        return true;
    }

    /// <summary>
    /// Jumps without changing the current step. It draws the map itself, because the next Update
    /// clears the flag before it looks at it. The target isn't clamped.
    /// </summary>
    public bool MoveTo(int latitude, int longitude)
    {
        if (IsAt(latitude, longitude))
            return false;
        SetCenter(latitude, longitude);
        m_map_property?.MapObject?.UpdateMap(m_camera_parameter.CurrentLocation, m_camera_parameter.CurrentZoom);
        return true;
    }

    public bool MoveInInterpolate(int latitude, int longitude)
    {
        if (IsAt(latitude, longitude))
            return false;
        // Tells the map about the destination before the journey begins.
        m_map_property?.MapObject?.Prepare(GeoCodeUtility.ConvertCoordInt2Vector2d(latitude, longitude));
        m_camera_interpolate_move = new CameraInterpolateMove(
            m_camera_parameter.CurrentLatitude,
            m_camera_parameter.CurrentLongitude,
            latitude,
            longitude
        );
        // Replaces whatever step was running, even a drag.
        m_check_input = update_InterpolateMove;
        IsOnMark = false;
        // An operation under way goes on, so it doesn't report a second start.
        if (m_operation_type != OperationType.Operating)
            m_operation_type = OperationType.StartOperation;
        return true;
    }

    public bool StartZoom(float target_value, float interpolation_time)
    {
        // Clamped before it is compared: at a maximum of 18, a call for 20 while the zoom is 18
        // changes nothing and returns false. A time of 0 is allowed and arrives at the next
        // update.
        target_value = Math.Clamp(target_value, m_zoom_min, m_zoom_max);
        if (interpolation_time < 0 || IsOperating || target_value == m_camera_parameter.CurrentZoom)
            return false;
        m_operation_type = OperationType.Operating;
        m_camera_tap_zoom.StartZoom(m_camera_parameter.CurrentZoom, target_value, interpolation_time);
        m_check_input = update_TapZoom;
        return true;
    }

    private bool IsAt(int latitude, int longitude) =>
        m_camera_parameter.CurrentLatitude == latitude && m_camera_parameter.CurrentLongitude == longitude;

    /// <summary>
    /// Every change of the centre passes through here, so both forms of the coordinate and the flag
    /// always change together.
    /// </summary>
    private void SetCenter(int latitude, int longitude)
    {
        m_camera_parameter.CurrentLatitude = latitude;
        m_camera_parameter.CurrentLongitude = longitude;
        m_camera_parameter.IsChangedCoord = true;
        m_camera_parameter.CurrentLocation = GeoCodeUtility.ConvertCoordInt2Vector2d(latitude, longitude);
    }

    /// <summary>
    /// Counts the borders after the first that lie below the zoom rounded up, plus 1. For a
    /// ZoomRange of 5, 10, 13, 18, zoom 10 gives level 1, 10.1 gives 2 and 18 gives 3. Without a
    /// server property it is 0.
    /// </summary>
    private int getZoomLevel(float zoom) =>
        1 + (m_map_property?.ServerProperty?.ZoomRange.Skip(1).TakeWhile(one => one < MathF.Ceiling(zoom)).Count() ?? -1);

    // One of these runs each frame.

    private void update_InputWait()
    {
        if (IsMovable && m_input_controller.CheckIsInput())
        {
            // This check also sets IsOnMark for the new touch.
            if (isInputRaycastTarget(kMouseLeft))
            {
                // After a run-on the type is still Operating, so a finger that catches the moving
                // map continues the same operation.
                if (m_operation_type != OperationType.Operating)
                    m_operation_type = OperationType.StartOperation;
                m_input_controller.Ready();
                // A pinch counts from the zoom of this moment, and the speed of the last drag is
                // forgotten.
                m_pinch_zoom = m_camera_parameter.CurrentZoom;
                m_camera_inertial.SetInertialValue(0, 0);
                m_check_input = update_CheckHandle;
                return;
            }
            // A touch that began elsewhere stays ignored until it ends; otherwise a finger sliding
            // onto the map would start to drag it.
            m_check_input = update_IgnoringInput;
        }
        m_operation_type = OperationType.NoOperating;
    }

    private void update_IgnoringInput()
    {
        m_operation_type = OperationType.NoOperating;
        // Waits until both buttons are up, or until touch is turned off.
        if (!IsMovable || !CommonInput.IsInput(kMouseLeft) && !CommonInput.IsInput(kMouseRight))
            m_check_input = update_InputWait;
    }

    private void update_CheckHandle()
    {
        m_operation_type = OperationType.Operating;
        if (!IsMovable || !m_input_controller.CheckIsInput())
        {
            // Set first as the way out for a map that was at rest; with speed left, the run-on
            // replaces it.
            m_check_input = update_InputWait;
            if (!m_camera_inertial.HasInertialValue)
                return;
            m_camera_inertial.Start();
            m_check_input = update_CheckInertial;
            // Runs the first step in the same update, so the map doesn't stand still for a frame
            // after the release.
            update_CheckInertial();
            return;
        }
        // Cleared at each update and set again only by Drag, so a finger that rests before it
        // lifts leaves no run-on.
        m_camera_inertial.SetInertialValue(0, 0);
        // A second finger that lands outside the map ends the handling for both.
        if (CommonInput.IsPush(kMouseRight) && !isInputRaycastTarget(kMouseRight))
        {
            m_check_input = update_IgnoringInput;
            return;
        }
        m_input_controller.Update(kMoveThreshold, kZoomThreshold);
        InputController.InputData input = m_input_controller.Result;
        // Zooming goes before moving; one update never does both.
        if (input.IsZoom)
            Zoom(input.Spread);
        else if (input.IsMove)
            Drag(input.MoveDiff);
    }

    /// <summary>Turns zoom step by step; what lies under the mouse stays there.</summary>
    public void TurnWheel(float turns, Vector2 position)
    {
        // Delegates to the same method of the same object are equal, so this tells whether the
        // wheel step is already set. Any other operation under way makes the turn count for
        // nothing.
        bool is_turning = m_check_input == update_Wheel;
        if (!is_turning && IsOperating)
            return;
        // A running turn adds to its target, not to the zoom reached so far: from 10, two quick
        // turns of 1 aim at 11.
        m_wheel_zoom = Math.Clamp(
            (is_turning ? m_wheel_zoom : m_camera_parameter.CurrentZoom) + turns * WHEEL_STEP,
            m_zoom_min,
            m_zoom_max
        );
        m_wheel_position = position;
        IsOnMark = false;
        m_check_input = update_Wheel;
    }

    /// <summary>Never starts an operation: only the view changes, nobody touches the map.</summary>
    private void update_Wheel()
    {
        float way = m_wheel_zoom - m_camera_parameter.CurrentZoom;
        bool is_there = MathF.Abs(way) < LEAST_ZOOM;
        // With the last step the type goes back to NoOperating, together with the return to
        // waiting.
        m_operation_type = is_there ? OperationType.NoOperating : OperationType.Operating;
        if (is_there)
            m_check_input = update_InputWait;
        // The last step takes the target itself, so no small rest remains.
        float zoom = is_there ? m_wheel_zoom : m_camera_parameter.CurrentZoom + way * WHEEL_PACE;
        MoveCenter(m_map_property!.MapObject!.Zoomed(m_camera_parameter.CurrentLocation, zoom, m_wheel_position));
        m_camera_parameter.CurrentZoom = zoom;
        m_camera_parameter.IsChangedZoom = true;
    }

    /// <summary>Small steps add up, so that slow fingers get as far as quick ones.</summary>
    private void Zoom(float spread)
    {
        // A spread of 1 changes nothing, 2 adds ZoomSpeed and 0.5 takes it away, so opening and
        // closing the fingers by the same factor cancel out.
        m_pinch_zoom = Math.Clamp(m_pinch_zoom + m_map_property!.ZoomSpeed * MathF.Log2(spread), m_zoom_min, m_zoom_max);
        // The view waits until the sum is worth a redraw; m_pinch_zoom keeps it.
        if (MathF.Abs(m_pinch_zoom - m_camera_parameter.CurrentZoom) <= LEAST_ZOOM)
            return;
        Vector2 between = (CommonInput.GetPosition(kMouseLeft) + CommonInput.GetPosition(kMouseRight)) / 2;
        MoveCenter(m_map_property.MapObject!.Zoomed(m_camera_parameter.CurrentLocation, m_pinch_zoom, between));
        m_camera_parameter.CurrentZoom = m_pinch_zoom;
        m_camera_parameter.IsChangedZoom = true;
    }

    private void Drag(Vector2 pixels)
    {
        // Kept to measure how far the centre really went once MoveCenter has clamped it.
        int latitude = m_camera_parameter.CurrentLatitude;
        int longitude = m_camera_parameter.CurrentLongitude;
        MoveCenter(m_map_property!.MapObject!.Shifted(m_camera_parameter.CurrentLocation, pixels * m_map_property.MoveSpeed));
        // The way of this update becomes the speed of the run-on. At the border it is 0, so the
        // map doesn't push on against it.
        m_camera_inertial.SetInertialValue(m_camera_parameter.CurrentLatitude - latitude, m_camera_parameter.CurrentLongitude - longitude);
        // MoveCenter has set the flag in any case; a drag that moved nothing takes it back and
        // saves the redraw.
        m_camera_parameter.IsChangedCoord = m_camera_inertial.HasInertialValue;
    }

    private void MoveCenter(Vector2d center)
    {
        GeoCodeUtility.ConvertCoordVector2d2Int(
            new Vector2d(Math.Clamp(center.X, m_least.X, m_most.X), Math.Clamp(center.Y, m_least.Y, m_most.Y)),
            out int latitude,
            out int longitude
        );
        SetCenter(latitude, longitude);
    }

    private void update_CheckInertial()
    {
        // A new touch ends the run-on, and update_InputWait deals with it at the next update.
        if (IsMovable && m_input_controller.CheckIsInput() || !m_camera_inertial.GetInertialValue(out int latitude, out int longitude))
        {
            m_check_input = update_InputWait;
            return;
        }
        // Added up in whole units, so the limits are converted to them as well.
        SetCenter(
            Math.Clamp(
                m_camera_parameter.CurrentLatitude + latitude,
                GeoCodeUtility.ConvertCoordDouble2Int(m_least.X),
                GeoCodeUtility.ConvertCoordDouble2Int(m_most.X)
            ),
            Math.Clamp(
                m_camera_parameter.CurrentLongitude + longitude,
                GeoCodeUtility.ConvertCoordDouble2Int(m_least.Y),
                GeoCodeUtility.ConvertCoordDouble2Int(m_most.Y)
            )
        );
    }

    private void update_TapZoom()
    {
        // On arrival the final zoom is already written, so it is still drawn in this update.
        if (!m_camera_tap_zoom.GetZoomValue(out m_camera_parameter.CurrentZoom))
            m_check_input = update_InputWait;
        m_camera_parameter.IsChangedZoom = true;
    }

    private void update_InterpolateMove()
    {
        m_operation_type = OperationType.Operating;
        bool is_under_way = m_camera_interpolate_move!.GetValue(out int latitude, out int longitude);
        // Also runs on the last step, so the map ends exactly on the target before waiting
        // resumes.
        SetCenter(latitude, longitude);
        if (is_under_way)
            return;
        m_camera_interpolate_move = null;
        m_check_input = update_InputWait;
    }

    /// <summary>Marks belong to it: whoever takes the map at a mark moves it, too.</summary>
    private bool IsOnMap(GameObject touched) =>
        touched == m_map_property!.InputRaycastTarget || touched.Transform.IsChildOf(m_map_property.SymbolRoot!);

    /// <summary>The finger lies on the map itself, not on something above it.</summary>
    private bool isInputRaycastTarget(int finger)
    {
        if (m_map_property!.InputRaycastTarget is null)
            return true;
        List<Graphic> hits = [];
        App.Current.Interface.ElementsAt(CommonInput.GetPosition(finger), hits);
        GameObject? top = hits.FirstOrDefault()?.GameObject;
        // Set anew by each check that gets here, and false when nothing lies under the finger.
        IsOnMark = top?.Transform.IsChildOf(m_map_property.SymbolRoot!) == true;
        return top is not null && IsOnMap(top);
    }
}

/// <summary>A drag runs on a little after the finger has gone.</summary>
public sealed class CameraInertial
{
    private const float kInertialTime = 0.2f;
    private double m_start_time;
    private int m_latitude,
        m_longitude;

    public bool HasInertialValue => m_latitude != 0 || m_longitude != 0;

    /// <summary>
    /// The way of one update in units of 10^-7 degree; 0, 0 means no run-on.
    /// </summary>
    public void SetInertialValue(int latitude, int longitude) => (m_latitude, m_longitude) = (latitude, longitude);

    public void Start() => m_start_time = App.Current.Clock.Time;

    public bool GetInertialValue(out int latitude, out int longitude)
    {
        // Falls evenly from 1 to 0 in 0.2 seconds: a speed of 1000 gives 750 after 0.05 seconds
        // and 500 after 0.1. The casts cut small rests to 0, which ends the run-on.
        float rest = Math.Max(0, 1 - (float)(App.Current.Clock.Time - m_start_time) / kInertialTime);
        latitude = (int)(m_latitude * rest);
        longitude = (int)(m_longitude * rest);
        return latitude != 0 || longitude != 0;
    }
}

/// <summary>A journey of half a second.</summary>
public sealed class CameraInterpolateMove(int base_latitude, int base_longitude, int target_latitude, int target_longitude)
{
    private const float kLerpTime = 0.5f;
    /// <summary>
    /// The journey begins when the object is made, so make it only when it is to start.
    /// </summary>
    private readonly double m_start_time = App.Current.Clock.Time;

    public bool GetValue(out int latitude, out int longitude)
    {
        float time = (float)(App.Current.Clock.Time - m_start_time);
        // Past the end the target is given as it is, free of rounding from the easing.
        if (time > kLerpTime)
        {
            latitude = target_latitude;
            longitude = target_longitude;
        }
        else
        {
            double way = Easing.Cubic.InOut(time, 0, 1, kLerpTime);
            // Widened to double before subtracting: from -1,700,000,000 to 1,700,000,000 the
            // difference is 3,400,000,000, too much for an int.
            latitude = (int)(base_latitude + ((double)target_latitude - base_latitude) * way);
            longitude = (int)(base_longitude + ((double)target_longitude - base_longitude) * way);
        }
        return latitude != target_latitude || longitude != target_longitude;
    }
}

/// <summary>Zooms by itself.</summary>
public sealed class CameraTapZoom
{
    private double m_check_time;
    private float m_interpolation_time,
        m_start_value,
        m_end_value;

    /// <summary>
    /// Uses RealTime, unlike the drag's run-on and the journey, which go by Clock.Time.
    /// </summary>
    public void StartZoom(float start_value, float end_value, float interpolation_time) =>
        (m_check_time, m_interpolation_time, m_start_value, m_end_value) = (
            App.Current.Clock.RealTime,
            interpolation_time,
            start_value,
            end_value
        );

    /// <summary>False when it has arrived.</summary>
    public bool GetZoomValue(out float zoom_value)
    {
        float time = (float)(App.Current.Clock.RealTime - m_check_time);
        // With a time of 0 the first branch is taken at once, so the easing never gets a duration
        // of 0.
        zoom_value =
            time >= m_interpolation_time ? m_end_value : Easing.Quadratic.InOut(time, m_start_value, m_end_value, m_interpolation_time);
        return time < m_interpolation_time;
    }
}
