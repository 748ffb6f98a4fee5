using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A screen of the dress-up or of the second body.</summary>
public abstract class DressingScreen : GarageScreen
{
    /// <summary>How the machine stands to show its nose, its left and right side, its tail.</summary>
    private static readonly float[] s_yaw_of_cuts = [35, 80, 280, 160];

    /// <summary>The second body that is being dressed; none = the real one.</summary>
    private protected abstract VisualBodyManager? Look { get; }

    /// <summary>The model wears something that isn't applied.</summary>
    private protected virtual bool IsTrying => false;
    private protected MachineParts? Body => Builder?.GetPartsSetting(PositionId.BODY)?.parts;

    /// <param name="given">None = the player comes from outside the garage.</param>
    private protected void AskForDressing(Needs needs, MenuPitboxManager? given)
    {
        MenuPitboxManager manager = FindManager(given);
        if (given is null)
        {
            manager.PrevSceneId = 0;
            manager.PrevManager = null;
        }
        AskForMachine(needs, manager);
        needs.Table(
            UserDataHolder.ItemListUnopenedParts,
            UserDataHolder.ItemListConsumeItem,
            UserDataHolder.ItemListCustomizeItem,
            UserDataHolder.ItemListKeyItem
        );
        needs.Then(() =>
        {
            m_manager.ScrollPos = 1;
            if (Builder is not { } builder)
                return;
            builder.OnFinishBuild += ShowShadow;
            ShowShadow(builder.GameObject);
        });
    }

    private void ShowShadow(GameObject _) => Builder?.SetVisibleShadowForPreview(is_visible: true, with_adjust_position: true);

    /// <summary>A second body has no details: its values count for nothing.</summary>
    private protected void ShowMachine(MenuStatusMain.SceneType status, bool has_arrows = false)
    {
        TakePanel(status, has_details: Look is null, has_arrows: has_arrows);
        Panel?.UpdateView();
    }

    private protected void TurnMachineToCut(int index)
    {
        if ((uint)index < s_yaw_of_cuts.Length)
            m_manager.ModelMachine.OrNull()?.SetYaw(s_yaw_of_cuts[index]);
    }

    /// <summary>For the moment that shows before and after.</summary>
    private protected Sprite? Photograph()
    {
        const int WIDTH = 512,
            HEIGHT = 332;
        return m_manager.ModelMachine.OrNull()?.CreateThumbnail(WIDTH, HEIGHT);
    }

    /// <summary>Before the player goes elsewhere the machine takes its second body off, if it wears one.</summary>
    private protected void EndLook(Action<bool> on_finished)
    {
        if (Look is not { } look || !m_manager.IsEnterVisualBodyEdit())
            on_finished(true);
        else
        {
            SoundStock.OnTapAnswered(); // what follows sounds
            Fetch(needs => needs.Answer((Action done) => look.ExitEditVisualBody(done)), () => on_finished(true));
        }
    }

    /// <summary>Only what is applied goes on the table.</summary>
    private protected override void ToTable(MenuPitboxPreview? preview, MachineSetting setting)
    {
        // A second body has colours of its own, which can't be tried.
        if (
            IsTrying
            || Look is null
                && MenuPitboxManager.GetDressupListDiffarence(preview.OrNull()?.GetMachineSetting() ?? setting) is { Count: > 0 }
        )
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_DRESSUP_AR", flag_error_se: true);
        else
            MenuPitboxPreview.OnClickedButtonArDefault(
                preview,
                setting,
                Look is null ? ARScene.OpenType.DressUpTop : ARScene.OpenType.VisualBody,
                (object?)Look ?? m_manager
            );
    }

    protected override void OnDestroyed()
    {
        if (Builder is { } builder)
            builder.OnFinishBuild -= ShowShadow;
        base.OnDestroyed();
    }
}
