namespace Tavrin.Client.Race;

/// <summary>The picture across the whole screen when the own machine makes its special move.</summary>
public sealed class SpecialMove : Component
{
    private const string Folder = "Race/RaceHUD/RaceInRaceHUD/",
        kAnim_SpecialMove = "RaceInRace_SpecialMove";

    public sealed class SetupParams
    {
        public Transform? Parent;
        public VoiceType VoiceType;
        public short CutinNo;

        /// <summary>It has ended, or was ended.</summary>
        public Action? OnComplete;
    }

    private Animator? m_animator;
    private Action? m_on_complete;

    internal static string AssetName(VoiceType voice, short cutin_no) =>
        $"SpecialMove_{(voice == VoiceType.MC_ORVEK ? 1 : 2):D2}_{cutin_no:D3}";

    /// <summary>None when there is no such picture. Like all screens it ships with the game.</summary>
    public static SpecialMove? Instantiate(SetupParams setup)
    {
        if (App.Current.Assets.TryLoad<GameObject>(Folder + AssetName(setup.VoiceType, setup.CutinNo)) is not { } template)
            return null;
        SpecialMove? cutin = Instantiate(template).GetComponent<SpecialMove>();
        cutin?.Setup(setup);
        return cutin;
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
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_SpecialMove);
    }

    public void Abort()
    {
        if (GameObject.ActiveSelf)
            Complete();
    }

    protected override void OnUpdate()
    {
        if (m_animator == null || m_animator.HasEnded())
            Complete();
    }

    private void Complete()
    {
        m_on_complete?.Invoke();
        GameObject.SetActive(false);
    }
}
