/*
 * Draws a map's challenge progress as a count, a gauge and reward icons placed along it.
 * Instantiate and ChangeInfo put the data into m_arg, and UpdateView draws from it.
 * StartClearAnimation moves the gauge to a new count and sets the newly reached rewards in motion;
 * StopClearAnimation halts them and redraws, which is when the buttons catch up. The progress
 * record is shared with the caller, so the new count stored in it is seen there as well.
 */
using System.Collections;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>How many of a map's challenges are met, on a ruler with the rewards that wait along it.</summary>
public sealed class MenuWorldChallengePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldChallengePlate";
    private const string LOOP = "ChallengeIcon_Loop";
    /// <summary>
    /// Frames the gauge takes on its way to the new count, so the duration depends on the frame
    /// rate.
    /// </summary>
    private const int STEPS = 15;

    public sealed class Arg(RaceWorldStageProgress? challenge_progress, List<RaceWorldMapChallengeMaster>? master, RectTransform? parent)
    {
        public RaceWorldStageProgress? ChallengeProgress { get; set; } = challenge_progress;
        /// <summary>
        /// A copy, so rows the caller adds or removes later don't reach the plate; null becomes an
        /// empty list.
        /// </summary>
        public List<RaceWorldMapChallengeMaster> ChallengeMasterList { get; set; } = [.. master ?? []];
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_challenge_possession = null!;

    /// <summary>Grows from its left end.</summary>
    [SceneData]
    private RectTransform m_obj_challenge_possession = null!;

    [SceneData]
    private Label[] m_text_challenge_count = [];

    [SceneData]
    private Animator[] m_animator = [];

    [SceneData]
    private ButtonEx[] m_button_item = [];

    [SceneData]
    private RectTransform[] m_obj_item = [];
    private Arg? m_arg;

    public static MenuWorldChallengePlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldChallengePlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.UpdateView(arg);
        return made;
    }

    public void ChangeInfo(RaceWorldStageProgress? challenge_progress, List<RaceWorldMapChallengeMaster>? master)
    {
        // Instantiate sets m_arg; a plate that didn't come from there ignores the call.
        if (m_arg is null)
            return;
        m_arg.ChallengeProgress = challenge_progress;
        m_arg.ChallengeMasterList = [.. master ?? []];
        UpdateView(m_arg);
    }

    /// <summary>
    /// The cast keeps the fraction: 3 of 12 gives 0.25, where whole numbers would give 0. A total
    /// below 1 gives 0 instead of a division by zero.
    /// </summary>
    private static float ShareOf(int count, RaceWorldStageProgress progress) => progress.all < 1 ? 0 : (float)count / progress.all;

    private void Show(int count, RaceWorldStageProgress progress) => m_text_challenge_possession.Text = $"{count}/{progress.all}";

    private void SetGauge(float share) => m_obj_challenge_possession.LocalScale = new(share, 1, 1);

    private void UpdateView(Arg arg)
    {
        RaceWorldStageProgress? progress = arg.ChallengeProgress;
        // SetGauge changes the scale and not this size, so the full length of the ruler is read
        // even while the bar is short.
        float width = m_obj_challenge_possession.SizeDelta.X;
        if (progress is not null)
        {
            Show(progress.current, progress);
            SetGauge(ShareOf(progress.current, progress));
        }
        // Runs to the longer of the two: spare icons are hidden, and rows beyond the icons can
        // still fill their count and button.
        for (int i = 0; i < Math.Max(m_obj_item.Length, arg.ChallengeMasterList.Count); i++)
        {
            RaceWorldMapChallengeMaster? row = arg.ChallengeMasterList.ElementAtOrDefault(i);
            if (i < m_obj_item.Length)
            {
                // On a ruler 600 wide, a reward for 5 of 20 challenges stands at X = 150.
                if (row is not null && progress is not null)
                    m_obj_item[i].LocalPosition = m_obj_item[i].LocalPosition with { X = width * ShareOf(row.challengeNum, progress) };
                // A reward that needs more challenges than the map has is hidden. Without progress
                // each icon is hidden, because a comparison with null is false.
                m_obj_item[i].GameObject.SetActive(row is not null && progress?.all >= row.challengeNum);
            }
            if (row is null)
                continue;
            if (i < m_text_challenge_count.Length)
                m_text_challenge_count[i].Text = row.challengeNum.ToString();
            if (i >= m_button_item.Length)
                continue;
            // The negation covers missing progress: the inner comparison is then false and the
            // button is off. For a reward at 5, a count of 4 leaves the button on and 5 turns it
            // off.
            bool is_taken = !(progress?.current < row.challengeNum);
            m_button_item[i].IsInteractable = !is_taken;
            MenuTutorialManager.LookOff(m_button_item[i].GameObject, is_taken);
        }
    }

    /// <summary>From the old count to the new one; rewards that are reached begin to move.</summary>
    public void StartClearAnimation(int next_count, Action? on_finished)
    {
        if (GameObject.ActiveInHierarchy)
            StartRoutine(ClearAnimation(next_count, on_finished));
        else
        {
            // An inactive plate runs no routine; the count is stored at once, ready for the next
            // UpdateView.
            if (m_arg?.ChallengeProgress is { } progress)
                progress.current = next_count;
            on_finished?.Invoke();
        }
    }

    private IEnumerator ClearAnimation(int next_count, Action? on_finished)
    {
        // Without progress or rows there is nothing to animate, but the callback still comes so
        // that the caller isn't left waiting.
        if (m_arg is not { ChallengeProgress: { } progress, ChallengeMasterList: { Count: > 0 } rows })
        {
            on_finished?.Invoke();
            yield break;
        }
        float prev = ShareOf(progress.current, progress),
            next = ShareOf(next_count, progress);
        Show(progress.current, progress);
        for (int i = 0; i < STEPS; i++)
        {
            // Begins at the old share and ends one step short: from 0.2 to 0.5, step 5 draws 0.3
            // and step 14 draws 0.48. The exact end is set after the loop.
            SetGauge(prev + (next - prev) * i / STEPS);
            yield return null;
        }
        SetGauge(next);
        Show(next_count, progress);
        Animator? last = null;
        for (int i = 0; i < Math.Min(rows.Count, m_animator.Length); i++)
        {
            // Skips what was reached before and what is still out of reach: going from 3 to 6,
            // rewards at 5 and 6 play, those at 3 and 7 don't.
            if (progress.current >= rows[i].challengeNum || rows[i].challengeNum > next_count)
                continue;
            last = m_animator[i];
            // StopClearAnimation leaves the speed at 0, so without this a second run would stand
            // still.
            last.Speed = 1;
            last.Play(LOOP, 0);
        }
        // Stored after the loop, which needs the old count to tell which rewards are new.
        progress.current = next_count;
        if (last is null)
            on_finished?.Invoke();
        else
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Velkr_World_Achieve_Map_Charenge);
            // The rewards were started in one pass with the same state, so waiting for the last
            // stands for them all.
            MenuUtility.WaitAnimation(last, LOOP, 0, on_finished);
        }
    }

    public void StopClearAnimation()
    {
        foreach (Animator reward in m_animator)
        {
            reward.Play(LOOP, 0);
            reward.Speed = 0;
        }
        if (m_arg is not null)
            UpdateView(m_arg);
    }

    public void OnClickedButtonItem(int index)
    {
        // The button's index is also the row's. An index out of range or a row without rewards
        // opens nothing.
        if (m_arg?.ChallengeMasterList.ElementAtOrDefault(index) is not { rewardList.Count: > 0 } row)
            return;
        MenuWorldDialog
            .Instantiate(
                new MenuWorldDialog.Arg("TEXT_ID_WORLD_CHALLENGE_REWARD", MenuUtility.GetWorldMapNameText(row.raceWorldMapId), "TEXT_ID_OK")
            )
            ?.AddPartsItem(row.rewardList);
    }
}
