/*
 * Serves requests for machine pictures in the order of their arrival, with one build at a time.
 * CreateTexture appends an entry; the Work routine takes the first, has the studio build it, waits
 * until OnFinishBuild clears m_now_building, then photographs it and hands the texture to the
 * entry's callback. The entry stays in the queue during its build, so Cancel can still withdraw it
 * then.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Makes flat pictures of machines, one after the other, in the studio of <see cref="MachineImageCapture"/>.</summary>
public sealed class MachineImageCreator : Component
{
    public enum MachineDirection
    {
        Left,
        Right,
    }

    private const int SMALLEST = 16,
        STEP = 4,
        FRAMES_BEFORE_WORK = 10,
        LOADED_AHEAD = 4;

    public sealed class QueueEntry(
        MachineImageCreator creator,
        Component? target,
        MachineSetting setting,
        MachineDirection direction,
        int width,
        int height,
        Action<Texture?> on_create
    )
    {
        private MachineImageCreator? m_creator = creator;
        /// <summary>
        /// Tells an entry that was made without a target, which is not dropped for the lack of one,
        /// from an entry whose target has gone since.
        /// </summary>
        private readonly bool m_has_target = target is not null;
        internal MachineSetting Setting => setting;
        internal MachineDirection Direction => direction;
        internal int Width { get; } = Normalize(width);
        internal int Height { get; } = Normalize(height);
        internal Action<Texture?> OnCreate => on_create;
        internal bool IsTargetExists => !m_has_target || target != null;

        public void Cancel()
        {
            // If the entry is being built, the build runs on, but Work no longer finds the entry
            // afterwards and takes no picture.
            m_creator?.m_create_queue.Remove(this);
            m_creator = null;
        }

        /// <summary>
        /// Whole-number division rounds down to a multiple of 4: 103 gives 100. Sides of 16 or
        /// less, zero and negative ones too, give 16.
        /// </summary>
        internal static int Normalize(int side) => side <= SMALLEST ? SMALLEST : side / STEP * STEP;
    }

    private readonly List<QueueEntry> m_create_queue = [];
    private MachineImageCapture? m_machine_image_capture;
    private Routine? m_routine;
    private bool m_now_building,
        m_now_pause;
    private Action? m_on_action_pause;

    public QueueEntry CreateTexture(
        Component? target,
        int width,
        int height,
        MachineDirection direction,
        MachineSetting machineSetting,
        Action<Texture?> on_create
    )
    {
        var entry = new QueueEntry(this, target, machineSetting, direction, width, height, on_create);
        m_create_queue.Add(entry);
        // The count includes the new entry, so the fourth in the queue is still loaded ahead and
        // the fifth is not.
        if (m_create_queue.Count <= LOADED_AHEAD)
            MachineSettingBuilder.Prefetch(machineSetting.machinePartsSettingList);
        return entry;
    }

    /// <summary>A new screen is seen with the machines that it has asked for.</summary>
    public void ComeWithScreen()
    {
        // Work serves from the front, so when the last entry has been served, those before it have
        // left the queue too.
        if (m_create_queue.LastOrDefault() is { } last)
            StandingPicture.Instance?.WaitFor(() => m_create_queue.Contains(last), StandingPicture.SECONDS_FOR_MODELS);
    }

    public void SetMachineImageCapture(MachineImageCapture? capture)
    {
        // The old studio must be let go first, or its builds would still clear m_now_building.
        // Passing null only detaches.
        if (m_machine_image_capture.OrNull() is { } before)
            before.onFinishBuild -= OnFinishBuild;
        m_machine_image_capture = capture;
        if (capture.IsAlive())
            capture.onFinishBuild += OnFinishBuild;
    }

    private void OnFinishBuild() => m_now_building = false;

    /// <summary>Between two machines; calls back when work rests.</summary>
    public void PauseBuild(Action? end) => (m_now_pause, m_on_action_pause) = (true, end);

    /// <summary>
    /// Drops the callback too: a pause that ends before Work has noticed it is not reported.
    /// </summary>
    public void ResumeBuild() => (m_now_pause, m_on_action_pause) = (false, null);

    protected override void OnEnabled()
    {
        // Stops the loop of an earlier enabling, so that two loops don't work on one queue.
        m_routine?.Stop();
        m_routine = StartRoutine(Work());
    }

    protected override void OnDestroyed() => SetMachineImageCapture(null);

    private IEnumerator Work()
    {
        for (int frame = 0; frame < FRAMES_BEFORE_WORK; frame++)
            yield return null;
        while (true)
        {
            yield return null;
            if (m_now_pause)
            {
                Action? told = m_on_action_pause;
                // Cleared before the call, so that a long pause is told once and the callback may
                // itself pause again or resume.
                m_on_action_pause = null;
                told?.Invoke();
                continue;
            }
            if (
                m_create_queue.Count == 0
                || m_machine_image_capture.OrNull() is not { } studio
                || studio.GetMachineSettingBuilder() is null
            )
                continue;
            QueueEntry entry = m_create_queue[0];
            // Set before the request: a build that ended within the call would otherwise have its
            // signal overwritten, and the loop below would wait for good.
            m_now_building = true;
            studio.RequestBuildMachine(entry.Setting);
            while (m_now_building && studio.IsAlive())
                yield return null;
            // The order matters. If the studio has gone, the entry stays queued for the next one;
            // otherwise it leaves the queue even when its target has gone. Remove gives false for
            // an entry cancelled during the build.
            if (!studio.IsAlive() || !m_create_queue.Remove(entry) || !entry.IsTargetExists)
                continue;
            entry.OnCreate(Photograph(studio, entry));
        }
    }

    private static Texture? Photograph(MachineImageCapture studio, QueueEntry entry)
    {
        if (studio.GetMachineSettingBuilder() is not { } builder)
            return null;
        Quaternion before = builder.Transform.LocalRotation;
        if (entry.Direction == MachineDirection.Right)
            builder.Transform.LocalAngles = new Vector3(0, -90, 0);
        Texture? picture = ObjectSnapshot.CaptureThumbnail(
            builder.GetChassisObject(),
            studio.cameraCapture,
            Vector3.Zero,
            ObjectSnapshot.GetDefaultThumnailLayer(),
            entry.Width,
            entry.Height,
            is_alpha_adjusted: false
        );
        builder.Transform.LocalRotation = before;
        return picture;
    }
}
