namespace Tavrin.Client.Shell;

/// <summary>Takes an object of development out of the scene, unless it is marked to stay.</summary>
public sealed class DebugSurvivalManagement : Component
{
    [SceneData]
    private bool m_is_survival_only_develop_rom;

    [SceneData]
    private bool m_is_survival_on_develop;

    [SceneData]
    private bool m_is_survival_on_android;

    [SceneData]
    private bool m_is_survival_on_ios;

    public bool IsSurvivalOnlyDevelopRom
    {
        get => m_is_survival_only_develop_rom;
        set => m_is_survival_only_develop_rom = value;
    }
    public bool IsSurvivalOnDevelop
    {
        get => m_is_survival_on_develop;
        set => m_is_survival_on_develop = value;
    }
    public bool IsSurvivalOnAndroid
    {
        get => m_is_survival_on_android;
        set => m_is_survival_on_android = value;
    }
    public bool IsSurvivalOnIOS
    {
        get => m_is_survival_on_ios;
        set => m_is_survival_on_ios = value;
    }

    /// <summary>This build follows the first platform's mark.</summary>
    public bool IsSurvival => m_is_survival_on_android;

    protected override void OnCreated() => Destroy(IsSurvival ? this : GameObject);
}
