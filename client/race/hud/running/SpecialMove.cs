using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;

namespace Tavrin.Client.Race;

/// <summary>The picture across the whole screen when the own machine makes its special move.</summary>
public sealed class SpecialMove : Component
{
    private const string KitBundleName = "Assets/Data/Bundle/xxxxx/RaceInHUD/Prefab", kAnim_SpecialMove = "RaceInRace_SpecialMove";

    public sealed class SetupParams
    {
        public Transform? Parent;
        public VoiceType VoiceType;
        public short CutinNo;
        /// <summary>It has ended, or was ended.</summary>
        public Action? OnComplete;
    }

    private static Routine? s_loading;

    private Animator? m_animator;
    private Action? m_on_complete;

    internal static string AssetName(VoiceType voice, short cutin_no) => $"SpecialMove_{(voice == VoiceType.MC_ORVEK ? 1 : 2):D2}_{cutin_no:D3}.prefab";

    /// <summary>Calls back with none when there is no such picture, and not at all when the race's loader isn't there.</summary>
    public static void InstantiateAsync(SetupParams setup, Action<SpecialMove?> on_loaded)
    {
        if (RaceAssetBundleAdapter.RequestLoad(KitBundleName, AssetName(setup.VoiceType, setup.CutinNo), null, null, false) is not { } handle) return;
        CoroutineHelper.StopStaticCoroutine(s_loading);
        s_loading = CoroutineHelper.StartStaticCoroutine(Load());

        IEnumerator Load()
        {
            while (!handle.HasDone) yield return null;
            s_loading = null;
            SpecialMove? cutin = (handle.Result as GameObject).OrNull()?.GetComponent<SpecialMove>();
            if (cutin != null && setup.Parent != null) cutin.Setup(setup);
            on_loaded(cutin);
        }
    }

    private void Setup(SetupParams setup)
    {
        Transform.SetParent(setup.Parent, keepWorldPlacement: false);
        m_on_complete = setup.OnComplete;
        m_animator = GetComponentInChildren<Animator>(includeInactive: true);
        ShaderUtility.ResetShaderOnRendererEditor(GameObject);
        GameObject.SetActive(false);
    }

    public void Play()
    {
        GameObject.SetActive(true);
        if (m_animator != null)
        {
            m_animator.Rebind();
            m_animator.PlayNow(kAnim_SpecialMove);
            m_animator.IsUnscaled = true; // it runs while the race stands still
        }
        SoundUtility.PlayMenuSE(RaceCue.Race_UI_SpecialMove);
    }

    public void Abort() { if (GameObject.ActiveSelf) Complete(); }

    protected override void OnUpdate() { if (m_animator == null || m_animator.HasEnded()) Complete(); }

    private void Complete()
    {
        m_on_complete?.Invoke();
        GameObject.SetActive(false);
    }
}
