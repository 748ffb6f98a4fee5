/*
 * Works out for many points at once whether the camera sees them, how far off they are and in
 * which direction. Two lists change places: Request adds to one while TakeResult reads the other,
 * and Flush swaps them, clears the new request list and computes the answers. An id is therefore
 * good only from the Flush after its Request until the next Flush. The shared instance is counted
 * through Handler objects and ends when the last one is released or Destroy is called.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Tells everything that asks how it stands to the camera: seen or hidden, how far, in which direction. Questions are
/// collected during a frame and answered together in <see cref="Flush"/>; answers are read one frame later.
/// </summary>
public sealed class CameraRaycaster : Disposable
{
    private const int REQUEST_ID_BASE = 10000;
    private static CameraRaycaster? s_instance;

    private readonly List<RequestData>[] m_check_list =
    [
        [],
        [],
    ];
    private int m_ref_count;
    /// <summary>
    /// One is 0 and the other 1; Flush only swaps them, so asking and reading don't touch the same
    /// list.
    /// </summary>
    private byte m_result_index,
        m_request_index = 1;

    public static CameraRaycaster? Instance => s_instance;

    private struct RequestData
    {
        public Vector3 Position;
        public int RaycastLayerMask;
        public float CameraDistance,
            Vertical,
            Horizontal;
        public bool IsVisible,
            RequireCalcPan;
    }

    /// <summary>The ray caster lives as long as somebody holds one of these.</summary>
    public sealed class Handler
    {
        public CameraRaycaster? Instance { get; private set; }

        internal Handler(CameraRaycaster instance) => Instance = instance;

        /// <summary>
        /// Instance is cleared first, so a second Release does nothing and one handler can't lower
        /// the count twice.
        /// </summary>
        public void Release()
        {
            if (Instance is not { } held)
                return;
            Instance = null;
            if (--held.m_ref_count <= 0)
                held.End();
        }
    }

    public static Handler Instantiate()
    {
        s_instance ??= new CameraRaycaster();
        s_instance.m_ref_count++;
        return new Handler(s_instance);
    }

    /// <summary>
    /// Ends the instance even while handlers still hold it.
    /// </summary>
    public static void Destroy() => s_instance?.End();

    private void End()
    {
        // A handler may release its old instance after Destroy; this check keeps that from
        // clearing a newer one.
        if (s_instance == this)
            s_instance = null;
        Dispose();
    }

    protected override void Dispose(bool is_disposing)
    {
        foreach (List<RequestData> list in m_check_list)
            list.Clear();
        base.Dispose(is_disposing);
    }

    public int Request(Vector3 position, bool require_calc_pan, int raycast_layer_mask)
    {
        List<RequestData> requests = m_check_list[m_request_index];
        requests.Add(
            new RequestData
            {
                Position = position,
                RequireCalcPan = require_calc_pan,
                RaycastLayerMask = raycast_layer_mask,
                CameraDistance = float.MaxValue,
            }
        );
        // The id packs the list and the place in it, counted from 1: the third question gets 10003
        // in list 1 and 3 in list 0. That holds for up to 9999 questions in a list.
        return m_request_index * REQUEST_ID_BASE + requests.Count;
    }

    public bool TakeResult(int request_id, out bool is_visible, out float distance, out float vertical, out float horizontal)
    {
        is_visible = false;
        distance = float.MaxValue;
        vertical = 0;
        horizontal = 0;
        int place = request_id % REQUEST_ID_BASE - 1;
        // An id from the list that is now being filled is refused, and the caller gets the
        // defaults set above: hidden, at float.MaxValue.
        if (request_id <= 0 || request_id / REQUEST_ID_BASE != m_result_index || place < 0 || place >= m_check_list[m_result_index].Count)
            return false;
        RequestData result = m_check_list[m_result_index][place];
        is_visible = result.IsVisible;
        distance = result.CameraDistance;
        vertical = result.Vertical;
        horizontal = result.Horizontal;
        return true;
    }

    public void Flush(Camera? base_camera)
    {
        (m_result_index, m_request_index) = (m_request_index, m_result_index);
        m_check_list[m_request_index].Clear();
        List<RequestData> results = m_check_list[m_result_index];
        // Without a camera the lists have still been swapped, and the answers stay as Request made
        // them: hidden, at float.MaxValue.
        if (results.Count == 0 || base_camera == null)
            return;

        using var scope = new PhysicsSyncTransformScope(is_auto_sync: false);
        Transform camera = base_camera.Transform;
        Vector3 place = camera.Position,
            back = -camera.Forward,
            up = camera.Up;
        var into_camera = Quaternion.Inverse(camera.Rotation);
        // The whole field of view serves as the cone's half angle: with 60 degrees, points up to
        // 60 degrees off the axis pass.
        float cone_limit = MathF.Cos(base_camera.FieldOfView * MathF.PI / 180);
        for (int i = 0; i < results.Count; i++)
        {
            RequestData asked = results[i];
            Vector3 to_camera = place - asked.Position;
            float distance = to_camera.Length();
            // A point exactly at the camera has no direction; taking back avoids a division by
            // zero and counts as dead ahead.
            Vector3 direction = distance > 0 ? to_camera / distance : back;
            asked.CameraDistance = distance;
            // The cone test comes first and spares the ray for points outside. The ray ends at the
            // camera, so things behind it hide nothing.
            asked.IsVisible =
                Vector3.Dot(back, direction) > cone_limit
                && !App.Current.Physics.Raycast(asked.Position, direction, out _, distance, asked.RaycastLayerMask);
            if (asked.RequireCalcPan)
            {
                // 0 when the camera is above the point along the camera's own up axis, 0.5 when
                // level with it, 1 when below. Clamp keeps rounding from turning Acos into NaN.
                asked.Vertical = MathF.Acos(Math.Clamp(Vector3.Dot(direction, up), -1, 1)) / MathF.PI;
                asked.Horizontal = HorizontalRatio(Vector3.Transform(direction, into_camera));
            }
            // RequestData is a struct, so the changed copy must be written back.
            results[i] = asked;
        }
    }

    /// <summary>1 straight ahead, 0.5 on the left, 1.5 on the right, 0 and 2 behind.</summary>
    private static float HorizontalRatio(Vector3 to_camera)
    {
        // With the height dropped, a point straight above or below has no direction left and
        // counts as ahead.
        to_camera.Y = 0;
        if (to_camera.LengthSquared() < 1e-12f)
            return 1;
        float ahead = -Vector3.Normalize(to_camera).Z;
        if (ahead >= 1)
            return 1;
        if (ahead <= -1)
            return 0;
        float angle = MathF.Acos(ahead) / MathF.PI;
        // The vector runs from the point to the camera, so a negative X means right. At 45 degrees
        // to the right ahead is 0.707, angle 0.25 and the result 1.25.
        return to_camera.X < 0 ? 1 + angle : 1 - angle;
    }
}
