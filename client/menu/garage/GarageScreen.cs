using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// A screen around the machine on the garage's table. It waits until the machine and its panel stand, and takes back what it has asked of
/// the panel, which outlives it.
/// </summary>
public abstract class GarageScreen : MenuScreen
{
    private protected MenuPitboxManager m_manager = null!;
    private bool m_has_hidden_status;

    /// <summary>The companion right behind the screen.</summary>
    private protected virtual SceneID Behind => SceneID.PitboxMachineSlot;
    private protected MenuPitboxMachineSlot? Panel => m_manager?.MachineSlot.OrNull();
    private protected MachineSettingBuilder? Builder => m_manager?.MachineSettingBuilder;

    /// <summary>The build on the table, kept or not.</summary>
    private protected MachineSetting? Current => Builder?.GetSettingsResult();
    private protected bool IsBuilding => m_manager.ModelMachine.OrNull() is { FlagWaitBuildMachine: true };
    private protected bool CanExecute
    {
        set
        {
            if (Footer.GetFacade() is { } footer)
                footer.ExecuteButtonInteractable = value;
        }
    }

    /// <summary>For the footer's key that takes a part off.</summary>
    private protected bool CanRemove
    {
        set
        {
            if (Footer.GetFacade() is { } footer)
                footer.SubButtonInteractable = value;
        }
    }

    /// <summary>A part as its panel shows it, with the machine that it is on.</summary>
    private protected MenuUtility.ItemInfo InfoOf(Item part) =>
        new(
            part.instanceItemId,
            part.itemId,
            part.rarity,
            m_manager.QivInfoManager?.GetQivInfo(part.instanceItemId) ?? -1,
            MenuUtility.GetAwakenedSkillRank(part),
            flag_check: false
        );

    /// <summary>What the screen came with, or what the panel that stands there works with.</summary>
    private protected static MenuPitboxManager FindManager(object? given) =>
        given as MenuPitboxManager ?? MenuPitboxMachineSlot.GetFacade()?.Manager ?? MenuPitboxManager.Instantiate();

    /// <summary>Steps that are asked for after this one find the machine on the table.</summary>
    private protected void AskForMachine(Needs needs, MenuPitboxManager manager)
    {
        m_manager = manager;
        m_manager.SceneObject = m_scene_object;
        m_manager.SetupBgm(false);
        m_scene_object.IsFrontOf = Behind;
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        if (m_manager.ModelMachine == null)
            needs.Scene(ModelMachine.AddScene());
        if (Panel is null)
            needs.Scene(MenuPitboxMachineSlot.AddScene(m_manager));
        needs.Then(() =>
        {
            m_manager.ModelMachine = ModelMachine.GetFacade();
            m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
            needs.Until(() => Panel is not { FlagSetup: false } && Panel?.Manager?.IsEnterVisualBody() != true && !IsBuilding);
        });
        needs.Then(() => m_manager.QivInfoManager?.SetupQivInfo());
    }

    /// <summary>Puts another build on the table; none leaves it as it stands.</summary>
    private protected void AskForBuild(Needs needs, MachineSetting? setting)
    {
        if (setting is not null)
            needs.Then(() =>
                needs.Answer((Action done) => m_manager.ChangeMachineSetting(setting, _ => done(), with_machine_shadow: true))
            );
    }

    /// <summary>The panel as this screen needs it.</summary>
    private protected void TakePanel(
        MenuStatusMain.SceneType status = MenuStatusMain.SceneType.Invalid,
        bool has_preview = true,
        bool has_details = true,
        bool has_test_race = false,
        bool has_arrows = false,
        bool has_naming = false
    )
    {
        if (Panel is not { } panel)
            return;
        panel.SetTableOffset(0);
        panel.SetActiveTestRace(has_test_race);
        panel.SetActiveDetail(has_preview);
        panel.SetActiveDetail2(has_details);
        panel.SetActiveArrow(has_arrows);
        panel.SetActiveNaming(has_naming);
        panel.OnClickedButtonAr = ToTable;
        panel.OnClickedButtonArrow = OnMachineChanged;
        panel.OnRenamed = OnRenamed;
        panel.OnEvolutionItem = OnEvolutionItem;
        panel.DefaultFlagWithMachineShadow = true;
        panel.ChangePartsSceneType(status);
        panel.StartAnimation();
    }

    // What the panel's keys do here

    private protected virtual void ToTable(MenuPitboxPreview? preview, MachineSetting setting) =>
        MenuPitboxPreview.OnClickedButtonArDefault(preview, setting, ARScene.OpenType.TuneUpTop, m_manager);

    private protected virtual void OnMachineChanged() { }

    private protected virtual void OnRenamed() { }

    private protected virtual void OnEvolutionItem(
        MenuUtility.EvolutionAvailableItemObtainType type,
        int param1,
        int param2,
        MenuUtility.ItemInfo? item
    ) { }

    private protected void TurnMachineTo(int position_id)
    {
        Panel?.SetCameraPosition(position_id);
        Panel?.SetMachineRotation(position_id);
    }

    /// <summary>The panel stays when this screen goes: what it tells must be gone before the next one comes.</summary>
    private protected void HideStatus(Action then) =>
        Fetch(
            needs =>
            {
                if (Panel is not { } panel)
                    return;
                needs.Then(StandingPicture.StandFromNow());
                needs.Then(() => needs.Answer((Action done) => panel.SetActiveStatus(is_active: false, done)));
            },
            () =>
            {
                m_has_hidden_status = true;
                then();
            }
        );

    protected override void OnDestroyed()
    {
        if (Panel is not { } panel)
            return;
        // The next screen may have taken the panel already: its handlers stay.
        panel.OnClickedButtonAr -= ToTable;
        panel.OnClickedButtonArrow -= OnMachineChanged;
        panel.OnRenamed -= OnRenamed;
        panel.OnEvolutionItem -= OnEvolutionItem;
        if (!m_has_hidden_status)
            panel.SetActiveStatus(false);
    }
}
