/*
 * Builds the key panel of a result screen from one SetupParams. Instantiate makes the component
 * from its template, and Setup gives each button its action and visibility but leaves the panel
 * inactive until Activate is called. The register and advice buttons come in two variants, of
 * which Setup uses one each and hides the other. The chosen advice button also holds the panel's
 * lock, so IsLock reads and writes through it.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What can be done after a race: go on, see it again, look into it, ask for advice, keep the build.</summary>
public sealed class RaceResultButton : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/ResultButton";

    public sealed class SetupParams
    {
        public Transform? Parent;
        public Action? OnReplay,
            OnNextScene,
            onRaceAnalyze,
            OnPvpRevenge,
            OnRegisterBestMachine;
        public List<string>? AdviceIDList;
        public SceneObject? ParentScene;
        /// <summary>
        /// Replay, advice and analysis are offered unless switched off, while revenge and
        /// registering have to be switched on by the caller.
        /// </summary>
        public bool DisableReplay,
            DisableAdvice,
            DisableRaceAnalyze,
            DisablePvpRevenge = true,
            DisableRegisterBestMachine = true;
        public List<RaceResultAdviceHintsTipsUrl>? RaceResultAdviceHintsTipsUrlList;
        public string ShortAdviceText = "TEXT_ID_CHASSIS_CHANG_ADVICE";
    }

    [SceneData]
    private Button m_replay_button = null!,
        m_next_scene_button = null!,
        m_race_analyze_button = null!,
        m_pvp_revenge_button = null!,
        m_register_best_machine_button = null!,
        m_register_best_machine_button2 = null!;

    [SceneData]
    private AdviceButton m_advice_button = null!,
        m_advice_button2 = null!;

    private AdviceButton? m_active_advice_button;

    public static RaceResultButton? Instantiate(SetupParams setup)
    {
        // Yields null when the template can't be made, so callers have to cope without a panel.
        RaceResultButton? panel = Widget.Make<RaceResultButton>(TEMPLATE_PATH, setup.Parent);
        panel?.Setup(setup);
        return panel;
    }

    public void Activate() => GameObject.SetActive(true);

    /// <summary>One lock for the whole panel: it holds while advice or another window lies over the screen.</summary>
    public bool IsLock
    {
        // Without an active advice button this reads false, and setting it has no effect.
        get => m_active_advice_button is { IsLockAdvice: true };
        set
        {
            if (m_active_advice_button != null)
                m_active_advice_button.IsLockAdvice = value;
        }
    }

    public void OpenAdviceDialog() => m_active_advice_button.OrNull()?.OpenAdviceDialog();

    public Button? GetRevengeButton() => m_pvp_revenge_button;

    private void Setup(SetupParams setup)
    {
        GameObject.SetActive(false);
        // Replay and analysis also disappear when their action is null. The next key stays visible
        // in any case, and revenge and registering go by their flags alone.
        Offer(m_replay_button, setup.OnReplay, setup.DisableReplay || setup.OnReplay is null);
        Offer(m_next_scene_button, setup.OnNextScene, is_hidden: false);
        Offer(m_race_analyze_button, setup.onRaceAnalyze, setup.DisableRaceAnalyze || setup.onRaceAnalyze is null);
        Offer(m_pvp_revenge_button, setup.OnPvpRevenge, setup.DisablePvpRevenge);
        // With both there are two half keys in place of one.
        bool has_both = !setup.DisableAdvice && !setup.DisableRegisterBestMachine;
        // With both enabled, the two buttons ending in 2 are used and the plain ones hidden. With
        // advice alone, m_advice_button shows, and both register buttons are hidden: one by its
        // flag, the other as the unused variant.
        SetupBestMachineAndAdvice(
            setup,
            has_both ? m_register_best_machine_button2 : m_register_best_machine_button,
            has_both ? m_register_best_machine_button : m_register_best_machine_button2,
            has_both ? m_advice_button2 : m_advice_button,
            has_both ? m_advice_button : m_advice_button2
        );
    }

    private void SetupBestMachineAndAdvice(
        SetupParams setup,
        Button? register,
        Button? other_register,
        AdviceButton? advice,
        AdviceButton? other_advice
    )
    {
        // Assigned even when advice is disabled, so the lock still has a holder while that button
        // is hidden.
        m_active_advice_button = advice;
        advice.SetActive(!setup.DisableAdvice);
        if (!setup.DisableAdvice)
            advice
                .OrNull()
                ?.SetAdviceText(setup.ParentScene, setup.AdviceIDList, setup.RaceResultAdviceHintsTipsUrlList, setup.ShortAdviceText);
        other_advice.Hide();
        Offer(register, setup.OnRegisterBestMachine, setup.DisableRegisterBestMachine);
        other_register.Hide();
    }

    private static void Offer(Button? button, Action? action, bool is_hidden)
    {
        // A layout may lack a button; it is then passed over.
        if (button == null)
            return;
        button.GameObject.SetActive(!is_hidden);
        button.Clicked.SetListener(action);
    }
}
