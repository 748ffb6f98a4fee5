/*
 * Plays the change of the player's rank inside the ranking list. The data already comes in the new
 * order, so RankChange maps rows to places to show the old order until the rows have moved.
 * ShowRankChange runs as a routine: it waits for the opening animation, moves the own row out,
 * scrolls to the new place, shifts the rows between, drops the mapping and brings the own row in.
 * Move and ScrollTo are its steps, and updateRacerPlate reads m_rank_change whenever a row is
 * filled.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Menu;

// How the player climbed: the own row leaves its old place, the others make room, and it comes in at the new one.
public sealed partial class UserCupUserListDialog
{
    /// <summary>
    /// Read by updateRacerPlate: Hide switches the rank numbers off, VisibleOld writes the row's
    /// own number over the rank, and VisibleNew leaves the rank that came with the data.
    /// </summary>
    internal enum RankDispType
    {
        Hide,
        VisibleOld,
        VisibleNew,
    }

    /// <summary>Which racer stands in which row while the old order is still shown.</summary>
    internal sealed class RankChange
    {
        private int[]? m_index_to_rank_table;

        public RankChange(int rank_num, int new_rank, int old_rank)
        {
            RankNum = rank_num;
            NewRank = new_rank;
            OldRank = old_rank;
            int from = Start - 1,
                to = new_rank - 1;
            // Index = row on screen, value = place in the new order. With 5 racers and a climb
            // from 4 to 2, from is 3 and to is 1, and the table is 0, 2, 3, 1, 4: the player's
            // data sits in the fourth row, and those overtaken stand one row higher than they
            // will.
            m_index_to_rank_table =
            [
                .. Enumerable
                    .Range(0, rank_num)
                    .Select(i =>
                        i == from && to < rank_num ? to
                        : to < from && to <= i && i < from ? i + 1
                        : to >= from && from < i && i <= to ? i - 1
                        : i
                    ),
            ];
        }

        public int RankNum { get; }
        public int NewRank { get; }
        public int OldRank { get; }

        /// <summary>Who is new comes from the end.</summary>
        public int Start => OldRank > 0 ? OldRank : RankNum;
        public RankDispType RankDisp { get; set; } = RankDispType.VisibleOld;

        /// <summary>Of a place in the list; 1 = top.</summary>
        public float ScrollOf(int rank) => RankNum < 2 ? 1 : 1 - (rank - 1f) / (RankNum - 1);

        /// <summary>
        /// The cast turns a negative index into a huge one, so a single comparison covers both
        /// ends. Outside the table, or once it is dropped, a row shows the place of its own index.
        /// </summary>
        public int GetNewRankIndexFromPlateIndex(int index) =>
            m_index_to_rank_table is { } table && (uint)index < table.Length ? table[index] : index;

        public void ShowNewOrder() => m_index_to_rank_table = null;
    }

    private const float ACCELERATION_SECONDS = 0.7f,
        TOP_SPEED = 1500,
        PLATE_DELAY = 0.06f;
    private RankChange? m_rank_change;

    private IEnumerable<UserCupRacerPlate> Plates =>
        m_scroll_rect
            .Content!.Children.Where(static child => child.GameObject.ActiveSelf)
            .Select(static child => child.GetComponent<UserCupRacerPlate>())
            .OfType<UserCupRacerPlate>();

    /// <summary>
    /// Rank here means the row's number on screen, not the racer's. Null when no active row has
    /// that number.
    /// </summary>
    private UserCupRacerPlate? getPlateOfRank(int rank) => Plates.FirstOrDefault(plate => plate.ListIndex + 1 == rank);

    private void RefreshPlates()
    {
        foreach (UserCupRacerPlate plate in Plates)
            updateRacerPlate(plate.ListIndex, plate);
    }

    private IEnumerator ShowRankChange()
    {
        RankChange change = m_rank_change!;
        if (change.OldRank < 1)
            SoundUtility.PlayMenuSE(OutGame_SE.GvG_Ranking_Change_Result);
        // The scroll position is set again in every frame of the opening, so that the list stands
        // at the old place when it ends. A newcomer starts from the bottom, with the last row
        // already in its Racer_Out state.
        while (m_animator.GetState(0) is { NormalizedTime: < 1 } state && state.IsName("CM_Dialog_In"))
        {
            m_scroll_rect.NormalizedPosition = new Vector2(0, change.OldRank < 1 ? 0 : change.ScrollOf(change.OldRank));
            if (change.OldRank < 1)
                getPlateOfRank(change.RankNum)?.ChangeAnimation(UserCupRacerPlate.AnimState.Racer_Out, 1);
            yield return null;
        }
        yield return new WaitSeconds(0.5f);

        // The height that overhangs the view. At 0 or less there is nothing to scroll, and
        // ScrollTo, which divides by it, must not run.
        float room = m_scroll_rect.Content!.Rect.Height - m_scroll_rect.RectTransform!.Rect.Height;
        if (change.OldRank > 0 || room > 0)
        {
            change.RankDisp = RankDispType.Hide;
            RefreshPlates();
        }
        if (change.OldRank > 0)
            yield return Move([change.OldRank], UserCupRacerPlate.AnimState.Racer_Out);
        if (room > 0)
            yield return ScrollTo(change.ScrollOf(change.NewRank), room);
        else
            yield return null;

        bool is_up = change.NewRank < change.Start;
        // The row next to the gap goes first. Climbing from 4 to 2 gives 3, 2, moving down;
        // falling from 2 to 4 gives 3, 4, moving up. An unchanged rank gives no rows, and Move
        // ends at once.
        int[] between =
        [
            .. is_up
                ? Enumerable.Range(change.NewRank, change.Start - change.NewRank).Reverse()
                : Enumerable.Range(change.Start + 1, change.NewRank - change.Start),
        ];
        yield return Move(between, is_up ? UserCupRacerPlate.AnimState.Racer_Down : UserCupRacerPlate.AnimState.Racer_Up);
        // The mapping still holds here, so the shifted rows keep their racers and just swap to
        // their new numbers.
        change.RankDisp = RankDispType.VisibleNew;
        RefreshPlates();
        yield return new WaitSeconds(0.27f);

        // The shifted rows go back to rest while their data moves over by one, so the racers seem
        // to stay where the motion left them. The row of the new rank is left out because Racer_In
        // brings it on next.
        change.ShowNewOrder();
        foreach (UserCupRacerPlate plate in Plates)
            if (plate.ListIndex + 1 != change.NewRank)
                plate.ChangeAnimation(UserCupRacerPlate.AnimState.Racer_Stay, 0);
        RefreshPlates();
        yield return Move([change.NewRank], UserCupRacerPlate.AnimState.Racer_In);
        m_button_ex_se_ok.IsInteractable = true;
    }

    /// <summary>One after the other; over when all have come to rest. Rows out of view are passed over.</summary>
    private IEnumerator Move(int[] ranks, UserCupRacerPlate.AnimState motion)
    {
        int moving = 0;
        foreach (int rank in ranks)
        {
            if (getPlateOfRank(rank) is not { } plate)
                continue;
            // Counted before the motion starts, so that an end reported at once can't bring the
            // count below 0. The callback takes itself off and thus counts one end.
            moving++;
            plate.OnEndAnimation = _ =>
            {
                plate.OnEndAnimation = null;
                moving--;
            };
            plate.ChangeAnimation(motion, 0);
            if (ranks.Length > 1)
                yield return new WaitSeconds(PLATE_DELAY);
        }
        while (moving > 0)
            yield return null;
    }

    /// <summary>Faster and faster, steady, and slowly to a stop.</summary>
    private IEnumerator ScrollTo(float target, float room)
    {
        // Speed is in content units per frame: 1500 at 60 frames a second gives 25.
        float start = m_scroll_rect.NormalizedPosition.Y,
            rate = Math.Max(App.Current.Clock.TargetFrameRate, 30),
            speed = TOP_SPEED / rate;
        float distance = Math.Abs((target - start) * room),
            way = Math.Sign(target - start) / room,
            frames = MathF.Ceiling(ACCELERATION_SECONDS * rate),
            passed = 0;
        int steps = 0;
        // Speeds up with the cube of the time, for at most half the way, so that a short way has
        // no steady part. At 60 frames a second the full run-up takes 42 steps and covers about
        // 250 units.
        for (; steps < frames && passed < distance / 2; steps++)
        {
            passed += speed * MathF.Pow(steps / frames, 3);
            Place(start + passed * way);
            yield return null;
        }
        // Of 1000 units about 500 are left here, done in 20 even steps. If the run-up went past
        // the half, this is negative and the loop is skipped.
        float steady = distance - 2 * passed;
        int steady_steps = (int)MathF.Ceiling(steady / speed);
        for (int j = 1; j <= steady_steps; j++)
        {
            Place(start + (passed + steady * j / steady_steps) * way);
            yield return null;
        }
        float from = m_scroll_rect.NormalizedPosition.Y;
        // Slows down over as many steps as the run-up took; the final Place then hits the target
        // exactly, also when there was no way to go.
        for (int j = 1; j < steps; j++)
        {
            Place(from + (target - from) * (MathF.Pow((float)j / steps - 1, 3) + 1));
            yield return null;
        }
        Place(target);

        void Place(float position) => m_scroll_rect.NormalizedPosition = new Vector2(0, position);
    }
}
