/*
 * Holds what the plates of the running order must know of each other. Two bit masks, with a bit
 * for each plate index, tell which plates are running out and which are running in; a plate sets
 * and clears its own bits and waits for IsRunningOut to become false. For each lane there is also
 * a queue of waiting skill ranks and the state of the banner now shown. A plate dequeues a rank
 * into that state and reports its progress, so another plate can go on from there when the racer
 * moves.
 */
namespace Tavrin.Client.Race;

/// <summary>Lets the plates of the running order change together, and keeps each lane's skill banner while it moves between them.</summary>
public sealed class OrderPlateController(int manage_count)
{
    public sealed class AwakeningUIState
    {
        public AwakeningSkillRank SkillRank;

        /// <summary>How far the banner has run, 0 to 1.</summary>
        public float NormalizeTime;
    }

    /// <summary>
    /// A uint has 32 bits, so no more than 32 plates can be tracked; a higher index is ignored when
    /// set and reads as false.
    /// </summary>
    private readonly int m_manage_count = Math.Min(manage_count, 32);
    private uint m_run_out_animations,
        m_run_in_animations;
    private readonly Dictionary<byte, Queue<AwakeningSkillRank>> m_awakening_rank_queue = [];
    private readonly Dictionary<byte, AwakeningUIState> m_awakening_state = [];

    /// <summary>By place.</summary>
    public List<RaceInOrderPlate> OrderPlateList { get; } = [];

    public void AddOrderPlate(RaceInOrderPlate plate) => OrderPlateList.Add(plate);

    public bool IsRunningOut => m_run_out_animations != 0;
    public bool IsRunningIn => m_run_in_animations != 0;

    public bool GetStateOut(int index) => Get(m_run_out_animations, index);

    public bool GetStateIn(int index) => Get(m_run_in_animations, index);

    public void SetStateOut(int index, bool on) => Set(ref m_run_out_animations, index, on);

    public void SetStateIn(int index, bool on) => Set(ref m_run_in_animations, index, on);

    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison checks both ends. With
    /// bits 0b101, index 2 gives true and index 1 false.
    /// </summary>
    private bool Get(uint bits, int index) => (uint)index < (uint)m_manage_count && (bits >> index & 1) != 0;

    /// <summary>
    /// Index 3 stands for 1u &lt;&lt; 3 = 8: switching it on turns 0b0001 into 0b1001, switching it
    /// off clears that bit alone.
    /// </summary>
    private void Set(ref uint bits, int index, bool on)
    {
        if ((uint)index < (uint)m_manage_count)
            bits = on ? bits | 1u << index : bits & ~(1u << index);
    }

    public void EnqueueAwakeningSkillRank(byte lane_no, AwakeningSkillRank rank)
    {
        if (!m_awakening_rank_queue.TryGetValue(lane_no, out Queue<AwakeningSkillRank>? queue))
            m_awakening_rank_queue[lane_no] = queue = new Queue<AwakeningSkillRank>();
        queue.Enqueue(rank);
    }

    public bool ExistAwakeningQueue(byte lane_no) =>
        m_awakening_rank_queue.TryGetValue(lane_no, out Queue<AwakeningSkillRank>? queue) && queue.Count > 0;

    /// <summary>
    /// A lane without a state gets a new one that isn't stored, so changes to it would be lost;
    /// DequeueAwakeningSkillRank makes the stored one.
    /// </summary>
    public AwakeningUIState GetAwakeningUIState(byte lane_no) => m_awakening_state.GetValueOrDefault(lane_no) ?? new AwakeningUIState();

    public void DequeueAwakeningSkillRank(byte lane_no)
    {
        if (!m_awakening_state.TryGetValue(lane_no, out AwakeningUIState? state))
            m_awakening_state[lane_no] = state = new AwakeningUIState();
        if (!m_awakening_rank_queue.TryGetValue(lane_no, out Queue<AwakeningSkillRank>? queue))
            return;
        // An empty queue gives None, and the progress starts again at 0 for the new rank.
        state.SkillRank = queue.TryDequeue(out AwakeningSkillRank next) ? next : AwakeningSkillRank.None;
        state.NormalizeTime = 0;
    }

    public void UpdateAwakeningNormalizeTime(byte lane_no, float progress)
    {
        if (!m_awakening_state.TryGetValue(lane_no, out AwakeningUIState? state))
            return;
        // A banner that has run to its end leaves no rank behind, so a plate that takes over the
        // lane later doesn't start it again.
        if (progress >= 1)
        {
            state.SkillRank = AwakeningSkillRank.None;
            state.NormalizeTime = 0;
        }
        else
            state.NormalizeTime = progress;
    }

    /// <summary>
    /// Drops only the ranks that wait; the state of a running banner stays as it is.
    /// </summary>
    public void ClearQueueOfAwakeningSkillRank(byte lane_no) => m_awakening_rank_queue.GetValueOrDefault(lane_no)?.Clear();
}
