/*
 * Finds the roller nodes of a machine, gives each a spinner and keeps the spinners in two lists,
 * left and right. OnEnabled builds the lists, UpdateStatus switches a side on or off when its wall
 * contact changes, and OnUpdate advances the spinners by the frame time. While the lists are null,
 * because no movable parts were found or the component was destroyed, these calls do nothing.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Rollers spin while their side runs along a wall.</summary>
public sealed class RollerAnimController : Component
{
    private const int Left = 0,
        Right = 1;
    private static readonly int[] s_positions =
    [
        PositionId.FRONT_ROLLER_BOTTOM,
        PositionId.SIDE_ROLLER_BOTTOM,
        PositionId.REAR_ROLLER_MIDDLE,
        PositionId.HIGHMOUNT_ROLLER,
        MachinePartsFactory.kBodyRollerPosition,
    ];

    private List<PGAnimController>[]? m_anim_controllers;
    /// <summary>
    /// The last state told to each side, by the same index as the lists; it lets Change react to
    /// changes only.
    /// </summary>
    private readonly bool[] m_is_active = new bool[2];

    protected override void OnEnabled()
    {
        // Builds once: enabling again keeps the spinners, while a try that found no movable parts
        // is repeated at the next enabling.
        if (m_anim_controllers is not null || GetComponentsInChildren<NotCombinedObject>() is not { Length: > 0 } moving)
            return;
        m_anim_controllers =
        [
            [],
            [],
        ];
        RotationParameter parameter = ResourceUtility.GetRollerAnimData();
        foreach (int position in s_positions)
        {
            LocatorData locator = MachinePartsFactory.GetLocatorData(position);
            if (!locator.isPair || locator.name1.Length == 0)
                continue;
            // A pair gets spinners only if both of its nodes are found, so a roller never turns on
            // one side alone.
            if (FindAbove(moving, locator.name1) is not { } left || FindAbove(moving, locator.name2) is not { } right)
                continue;
            // The sides turn in opposite directions about their own Y axes.
            Add(Left, left, PGAnimController.RotationFlag.NEGATIVE_Y);
            Add(Right, right, PGAnimController.RotationFlag.POSITIVE_Y);
        }

        void Add(int side, Transform node, PGAnimController.RotationFlag flag)
        {
            var spinner = new PGAnimController();
            spinner.SetupRotation(node, parameter, flag);
            m_anim_controllers![side].Add(spinner);
        }
    }

    protected override void OnFirstFrame()
    {
        if (m_anim_controllers is null)
            Enabled = false;
    }

    /// <summary>
    /// Climbs from each part through its parents and returns the first node of that name, or null.
    /// The part itself isn't compared, only what it hangs below.
    /// </summary>
    private static Transform? FindAbove(NotCombinedObject[] parts, string name)
    {
        foreach (NotCombinedObject part in parts)
            for (Transform? at = part.Transform.Parent; at is not null; at = at.Parent)
                if (at.Name == name)
                    return at;
        return null;
    }

    public void UpdateStatus(bool activate_left, bool activate_right)
    {
        if (m_anim_controllers is null)
            return;
        Change(Left, activate_left);
        Change(Right, activate_right);
    }

    private void Change(int side, bool on)
    {
        // On and Off restart the easing from zero time, so repeating them in each update would
        // keep a roller from ever reaching its speed.
        if (m_is_active[side] == on)
            return;
        m_is_active[side] = on;
        foreach (PGAnimController spinner in m_anim_controllers![side])
            if (on)
                spinner.On();
            else
                spinner.Off();
    }

    public void Stop()
    {
        if (m_anim_controllers is null)
            return;
        foreach (List<PGAnimController> side in m_anim_controllers)
        foreach (PGAnimController spinner in side)
            spinner.Stop();
    }

    protected override void OnUpdate()
    {
        if (m_anim_controllers is null)
            return;
        float delta = App.Current.Clock.Delta;
        foreach (List<PGAnimController> side in m_anim_controllers)
        foreach (PGAnimController spinner in side)
            spinner.Update(delta);
    }

    protected override void OnDestroyed() => m_anim_controllers = null;
}
