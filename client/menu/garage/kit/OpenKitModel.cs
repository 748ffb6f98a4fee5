/*
 * Plays the numbered cuts of a kit's film one after another on the model's animators.
 * m_update_proc holds the state: checkAnimation while a cut plays, update_None while the next one
 * waits, null before the start and after the end. OnFirstFrame gathers the animators and Begin
 * starts cut 0 a frame later. When a cut ends and another follows, checkAnimation asks for a fade,
 * and the listener must call StartAnimation to go on.
 */
using System.Collections;
using System.Globalization;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>The film of a kit: its animators play Cut_01, Cut_02 and so on, with a fade before each next one.</summary>
public sealed class OpenKitModel : Component
{
    private const string kBodyMaterialNameKeyword = "body_",
        SOUND_SHEET = "BBSE";
    private const float DECAL_TYPE = 2;

    private Animator[] m_animators = [];
    private Action? m_update_proc;
    private int m_cut_index;

    public Action? OnStartAnimation1 { get; set; }
    public Action? OnEndAnimation { get; set; }
    public Action? OnStartScreenFade { get; set; }

    /// <summary>A cut has ended and the next one waits for the fade.</summary>
    public bool IsSuspend => m_update_proc == update_None;

    /// <summary>Nothing is added any more: the machine is shown whole.</summary>
    public bool IsWhole => !m_animators.Any(one => one.HasState(NameOf(m_cut_index + 1), 0));

    public Camera? GetCamera() => GetComponentInChildren<Camera>(includeInactive: true);

    public void StartAnimation() => changeAnimation(m_cut_index);

    // Called by the clips.
    public void OnPlaySE(int se_id) => SoundUtility.PlayMenuSE(SOUND_SHEET, se_id);

    public void OnScreenFade() => OnStartScreenFade?.Invoke();

    /// <summary>
    /// Cuts count from 0 but states from 1: cut 0 plays Cut_01.
    /// </summary>
    private static string NameOf(int cut) => string.Create(CultureInfo.InvariantCulture, $"Cut_{cut + 1:D2}");

    protected override void OnFirstFrame()
    {
        m_animators = GetComponentsInChildren<Animator>(includeInactive: true);
        // The value goes into the renderer's own properties, and a set already there is kept.
        foreach (MeshRenderer renderer in GetComponentsInChildren<MeshRenderer>(includeInactive: true))
            if (renderer.Material.OrNull()?.Name.Contains(kBodyMaterialNameKeyword, StringComparison.Ordinal) == true)
                (renderer.Properties ??= new PropertySet()).SetFloat(ResourceUtility.DecalTypePropertyID, DECAL_TYPE);
        Choose(0);
        // Shows the end pose of the first cut until Begin rewinds it to 0.
        Pose(0, 1);
        StartRoutine(Begin());
    }

    private IEnumerator Begin()
    {
        yield return null;
        changeAnimation(m_cut_index = 0);
        OnStartAnimation1?.Invoke();
    }

    protected override void OnUpdate() => m_update_proc?.Invoke();

    /// <summary>Only animators that take part in a cut run. False when none does.</summary>
    private bool Choose(int cut)
    {
        string state = NameOf(cut);
        bool any = false;
        // The |= evaluates its right side even when any is already true, so the remaining
        // animators are still switched on or off.
        foreach (Animator animator in m_animators)
            any |= animator.Enabled = animator.HasState(state, 0);
        return any;
    }

    private void Pose(int cut, float time)
    {
        foreach (Animator animator in m_animators)
        {
            if (!animator.Enabled)
                continue;
            animator.Play(NameOf(cut), 0, time);
            animator.Advance(0);
        }
    }

    private void changeAnimation(int cut)
    {
        if (m_animators.Length == 0)
            return;
        Choose(cut);
        Pose(cut, 0);
        m_update_proc = checkAnimation;
    }

    private void checkAnimation()
    {
        // One running animator holds the cut open; those switched off or without a controller
        // don't count.
        foreach (Animator animator in m_animators)
            if (animator.Enabled && animator.Controller is not null && animator.GetState(0).NormalizedTime < 1)
                return;
        m_cut_index++;
        // With states up to Cut_03, index 3 looks for Cut_04, Choose gives false and the film is
        // over.
        if (Choose(m_cut_index))
        {
            // Set before the callback, because the listener reads IsSuspend to decide whether a
            // cut is waiting.
            m_update_proc = update_None;
            OnStartScreenFade?.Invoke();
            return;
        }
        m_update_proc = null;
        Enabled = false;
        OnEndAnimation?.Invoke();
    }

    private static void update_None() { }
}
