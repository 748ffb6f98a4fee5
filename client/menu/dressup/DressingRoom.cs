using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What every screen of the dress-up and of the second body stands in: the garage's machine, its panel, the footer, and the cover
/// until they are there.</summary>
sealed class DressingRoom
{
    /// <summary>How the machine stands to show its nose, its left and right side, its tail.</summary>
    private static readonly float[] s_yaw_of_cuts = [35, 80, 280, 160];

    private readonly SceneObject m_scene_object;
    private readonly Action<MenuPitboxPreview?, MachineSetting> m_on_ar;
    private TouchCoverScope? m_touch_cover;

    public MenuPitboxManager Manager { get; }
    public MenuPitboxMachineSlot? Panel => Manager.MachineSlot.OrNull();
    public MachineSettingBuilder? Builder => Manager.MachineSettingBuilder;
    public MachineParts? Body => Builder?.GetPartsSetting(PositionId.BODY)?.parts;
    public bool IsBuilding => Manager.ModelMachine.OrNull() is { FlagWaitBuildMachine: true };
    public bool CanExecute { set { if (Footer.GetFacade() is { } footer) footer.ExecuteButtonInteractable = value; } }

    /// <param name="manager">None = the player comes from outside the garage.</param>
    public DressingRoom(SceneObject scene_object, MenuPitboxManager? manager, Action<MenuPitboxPreview?, MachineSetting> on_ar)
    {
        (m_scene_object, m_on_ar) = (scene_object, on_ar);
        Cover();
        Manager = manager ?? MenuPitboxMachineSlot.GetFacade()?.Manager ?? MenuPitboxManager.Instantiate();
        if (manager is null) (Manager.PrevSceneId, Manager.PrevManager) = (0, null);
        Manager.SceneObject = scene_object;
        Manager.SetupBgm(false);
    }

    public void Cover() => m_touch_cover ??= new TouchCoverScope(m_scene_object.SceneID);

    public void Uncover()
    {
        m_touch_cover?.Dispose();
        m_touch_cover = null;
    }

    /// <summary>Ends when the player's things are known and the machine stands.</summary>
    /// <param name="behind">The companion that lies right behind the screen.</param>
    public IEnumerator Gather(SceneID behind)
    {
        m_scene_object.IsFrontOf = behind;
        SceneRequest?[] companions = [Manager.ModelMachine == null ? ModelMachine.AddScene() : null, Panel is null
            ? MenuPitboxMachineSlot.AddScene(Manager) : null, Footer.AddScene()];
        UserDataBase[] tables = [UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListUnopenedParts,
            UserDataHolder.ItemListConsumeItem, UserDataHolder.ItemListCustomizeItem, UserDataHolder.ItemListKeyItem];
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        foreach (SceneRequest? companion in companions) needs.Scene(companion);
        yield return needs.Wait();
        while (needs.HasFailed) yield return null; // the screen goes; nothing of it may go on
        (Manager.ModelMachine, Manager.MachineSlot) = (ModelMachine.GetFacade(), MenuPitboxMachineSlot.GetFacade());
        if (Panel?.Manager is { } of_panel) yield return of_panel.WaitExitVisualBody();
        while (Panel is { FlagSetup: false } || IsBuilding) yield return null;
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } footer) footer.IsFrontOf = m_scene_object.SceneID;
        Manager.QivInfoManager?.SetupQivInfo();
        Manager.ScrollPos = 1;
        if (Builder is not { } builder) yield break;
        builder.OnFinishBuild += onFinishBuild;
        onFinishBuild(builder.GameObject);
    }

    private void onFinishBuild(GameObject _) => Builder?.SetVisibleShadowForPreview(true, true);

    /// <param name="has_details">Not for a second body: its values count for nothing.</param>
    public void ShowMachine(MenuStatusMain.SceneType status, bool has_details, bool has_arrows = false)
    {
        if (Panel is not { } panel) return;
        panel.SetTableOffset(0);
        panel.SetActiveTestRace(false);
        panel.SetActiveNaming(false);
        panel.SetActiveDetail(true);
        panel.SetActiveDetail2(has_details);
        panel.SetActiveArrow(has_arrows);
        panel.OnClickedButtonAr = m_on_ar;
        panel.DefaultFlagWithMachineShadow = true;
        panel.ChangePartsSceneType(status);
        panel.UpdateView();
        panel.StartAnimation();
    }

    public void TurnMachineTo(int position_id)
    {
        Panel?.SetCameraPosition(position_id);
        Panel?.SetMachineRotation(position_id);
    }

    public void TurnMachineToCut(int index)
    {
        if ((uint)index < s_yaw_of_cuts.Length) Manager.ModelMachine.OrNull()?.SetYaw(s_yaw_of_cuts[index]);
    }

    public void SetKeys(Footer.ChangeSelectInfo keys) => Footer.GetFacade()?.ChangeSelect(keys);

    /// <summary>Before the player goes elsewhere the machine takes its second body off, if it wears one.</summary>
    public void EndLook(VisualBodyManager? look, Action<bool> on_finished)
    {
        if (look is null || !Manager.IsEnterVisualBodyEdit())
        {
            on_finished(true);
            return;
        }
        Cover();
        look.ExitEditVisualBody(() =>
        {
            Uncover();
            on_finished(true);
        });
    }

    /// <summary>Only what is applied goes on the table.</summary>
    /// <param name="is_trying">The model wears something else that isn't applied.</param>
    public void ToTable(MenuPitboxPreview? preview, MachineSetting setting, VisualBodyManager? look, bool is_trying = false)
    {
        // A second body has colours of its own, which can't be tried.
        if (is_trying || look is null && MenuPitboxManager.GetDressupListDiffarence(preview.OrNull()?.GetMachineSetting()
            ?? setting) is { Count: > 0 })
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_DRESSUP_AR", flag_error_se: true);
        else MenuPitboxPreview.OnClickedButtonArDefault(preview, setting, look is null ? ARScene.OpenType.DressUpTop
            : ARScene.OpenType.VisualBody, (object?)look ?? Manager);
    }

    /// <summary>The next screen may have set up already: only what is this one's is taken back.</summary>
    public void Leave()
    {
        if (Builder is { } builder) builder.OnFinishBuild -= onFinishBuild;
        if (Panel is { } panel)
        {
            panel.OnClickedButtonAr -= m_on_ar;
            panel.SetActiveStatus(false);
        }
        Uncover();
    }

    // Icons

    public static IconParts MakeIcon(RectTransform parent)
    {
        var icon = IconParts.Instantiate();
        icon.Transform.SetParent(parent, keepWorldPlacement: false);
        return icon;
    }

    /// <summary>Without a part, the empty place.</summary>
    public static void ShowPart(IconParts icon, MachineParts? parts, int position_id, IconParts.BanType ban = IconParts.BanType.Invalid)
    {
        if (parts is null) MenuUtility.SetupIconPartsCategory(icon, position_id, true);
        else MenuUtility.SetupIcon(icon, MenuUtility.ItemIconType.Rarity, parts.instanceId, parts.partsId, parts.rarity, -1, "", false,
            true,
            flag_default_click_action: false, awakened_rank: MenuUtility.GetAwakenedSkillRank(parts), ban: ban);
    }

    public static void CheckOnly(MenuPitboxSelectItem? grid, MenuUtility.ItemInfo chosen)
    {
        if (grid == null) return;
        grid!.SetAllFlagCheck(false);
        chosen.SetFlagCheck(true);
        grid.UpdateView();
    }
}
