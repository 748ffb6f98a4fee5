/*
 * Keeps a node's visibility, distance and direction towards the camera up to date through the
 * shared CameraRaycaster. Each update first collects the answer to the previous question and then
 * asks the next one. In single mode the question is about the node itself; in multi mode there is
 * one for each offset, and only visibility is gathered. Without a CameraRaycaster everything reads
 * as hidden.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Asks the <see cref="CameraRaycaster"/> every frame about its node, or about several points around it.</summary>
public sealed class CameraRaycastAdapter : Component
{
    private const byte C_REQUEST_INTERVAL = 1;
    private const int EverythingButHidden = -5;

    private sealed class MultiRaycastHolder(Vector3[] offsets)
    {
        public readonly Vector3[] OffsetList = offsets;
        public readonly int[] RequestIDs = new int[offsets.Length];
        public readonly bool[] IsVisibleList = new bool[offsets.Length];
    }

    private MultiRaycastHolder? m_multi_raycast_holder;
    /// <summary>
    /// -1 means that nothing has been asked yet; TakeResult refuses ids of zero or less.
    /// </summary>
    private int m_request_id = -1,
        m_raycast_layer_mask = EverythingButHidden;
    private float m_distance = float.MaxValue,
        m_vertical,
        m_horizontal;
    private byte m_interval = C_REQUEST_INTERVAL;

    public Transform CachedTransform => Transform;
    public int TargetLayerMask => m_raycast_layer_mask;
    /// <summary>
    /// In multi mode answers don't refresh the distance or the two ratios.
    /// </summary>
    public float Distance => m_distance;
    public float VerticalRatio => m_vertical;
    public float HorizontalRatio => m_horizontal;
    public bool IsVisible { get; private set; }
    public bool IsRequireCalculatePan { get; set; } = true;
    public bool IsMultiType => m_multi_raycast_holder is not null;
    /// <summary>
    /// This is the live array, null in single mode. New offsets bring a new array, so don't hold on
    /// to an old one.
    /// </summary>
    public bool[]? IsVisibleList => m_multi_raycast_holder?.IsVisibleList;
    public bool IsOnlyBGRaycast => m_raycast_layer_mask == RaceLayer.BGCollideMask;

    public void SetIsOnlyBGRaycast(bool is_only_bg) => m_raycast_layer_mask = is_only_bg ? RaceLayer.BGCollideMask : EverythingButHidden;

    /// <summary>
    /// Does nothing in multi mode, where new offsets go through ResetMultiOffset; that one in turn
    /// does nothing in single mode.
    /// </summary>
    public void ChangeToMulti(Vector3[]? offset_list)
    {
        if (offset_list is not null && !IsMultiType)
            m_multi_raycast_holder = new MultiRaycastHolder(offset_list);
    }

    public void ResetMultiOffset(Vector3[]? offset_list)
    {
        if (offset_list is not null && IsMultiType)
            m_multi_raycast_holder = new MultiRaycastHolder(offset_list);
    }

    public void ChangeToSingle() => m_multi_raycast_holder = null;

    protected override void OnUpdate()
    {
        if (CameraRaycaster.Instance is not { } caster)
        {
            IsVisible = false;
            m_distance = float.MaxValue;
            m_vertical = 0;
            m_horizontal = 0;
            if (m_multi_raycast_holder is { } blind)
                Array.Clear(blind.IsVisibleList);
            return;
        }
        // An answer is taken in the update after the one that asked. With an interval of 1 both
        // happen every time; with 3, the update that begins at 3 would take and the one that
        // counts down to 0 would ask.
        bool takes = m_interval == C_REQUEST_INTERVAL,
            asks = --m_interval == 0;
        if (asks)
            m_interval = C_REQUEST_INTERVAL;
        if (m_multi_raycast_holder is { } several)
            AskSeveral(caster, several, takes, asks);
        else
            AskOne(caster, takes, asks);
    }

    private void AskOne(CameraRaycaster caster, bool takes, bool asks)
    {
        // Taking has to come before asking, because Request's new id overwrites the one that the
        // answer is filed under.
        if (takes)
        {
            caster.TakeResult(m_request_id, out bool is_visible, out m_distance, out m_vertical, out m_horizontal);
            IsVisible = is_visible;
        }
        if (asks)
            m_request_id = caster.Request(Transform.Position, IsRequireCalculatePan, m_raycast_layer_mask);
    }

    private void AskSeveral(CameraRaycaster caster, MultiRaycastHolder several, bool takes, bool asks)
    {
        // The node counts as visible when at least one point is seen. A new holder's ids are 0,
        // which TakeResult refuses, so its points stay hidden until the first answers arrive.
        if (takes)
            IsVisible = false;
        for (int i = 0; i < several.OffsetList.Length; i++)
        {
            if (takes)
            {
                caster.TakeResult(several.RequestIDs[i], out several.IsVisibleList[i], out _, out _, out _);
                IsVisible |= several.IsVisibleList[i];
            }
            // Offsets lie along the node's own axes and turn with it.
            if (asks)
                several.RequestIDs[i] = caster.Request(
                    Transform.Position + Vector3.Transform(several.OffsetList[i], Transform.Rotation),
                    IsRequireCalculatePan,
                    m_raycast_layer_mask
                );
        }
    }
}
