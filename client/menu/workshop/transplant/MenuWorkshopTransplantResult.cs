/*
 * Plays the film of the transplant and then shows the improved part in a dialog. Setup changes the
 * footer and loads the icons, while m_loading counts what is still awaited; HasLoaded starts the
 * film when it reaches zero. The end of the film calls ShowResult, whose OK button leads to
 * OnClickedButtonClose. That one picks the way back by the entrance stored in the selection.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The film of a transplant, and the part that came out of it.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTransplantResult : WorkshopOverlay
{
    private const string STATE_IN = "WorkshopTransplantResult_In",
        STATE_OUT = "WorkshopTransplantResult_Out";

    [SceneData]
    private Image m_image_base_parts = null!;

    [SceneData]
    private Image m_image_base_parts2 = null!;

    [SceneData]
    private Image m_image_consume_parts = null!;
    private int m_loading;

    public static SceneRequest? ChangeScene(MenuPitboxManager manager, SelectInfo select_info) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(SceneID.WorkshopTransplantResult, new WorkshopOpening { Manager = manager, Selection = select_info });

    private protected override void Setup(WorkshopOpening opening)
    {
        m_manager.SceneObject = m_scene_object;
        // nobody leaves in the middle of it
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid));
        // One is held for Setup itself, so an icon that loads at once can't start the film before
        // the others are requested. With both parts the count rises to 4, Setup gives one back and
        // the three icons bring it to 0; with no parts the film starts right away.
        m_loading = 1;
        if (m_select_info.BaseItemInfo?.SimpleItem is { } target)
        {
            Load(m_image_base_parts, target.itemId);
            Load(m_image_base_parts2, target.itemId);
        }
        if (m_select_info.ConsumeItemInfoList?.FirstOrDefault()?.SimpleItem is { } source)
            Load(m_image_consume_parts, source.itemId);
        HasLoaded();
    }

    private void Load(Image image, int item_id)
    {
        // Counted before the request, because the callback might come while the call is still
        // running.
        m_loading++;
        MenuUtility.LoadIconSprite(image, item_id, IconSpriteType.Large, _ => HasLoaded());
    }

    private void HasLoaded()
    {
        // The count goes down even when the scene has gone, but the film doesn't start then.
        if (--m_loading > 0 || IsDestroyed)
            return;
        MenuUtility.WaitAnimation(m_animator, STATE_IN, layer_index: 0, ShowResult, flag_start: true);
        SoundUtility.PlayMenuSE(OutGame_SE.Customizing_Transmit_Scene);
    }

    private void ShowResult()
    {
        // The film can run without parts, but the result needs both. If either is missing, the
        // dialog is skipped and the screen is left at once.
        if (
            IsDestroyed
            || m_select_info
                is not {
                    BaseItemInfo: { SimpleItem: { } target } chosen,
                    ConsumeItemInfoList: [{ SimpleItem: { } source_item } source, ..]
                }
        )
        {
            OnClickedButtonClose();
            return;
        }
        // The film goes while the result comes, so that nothing of it is seen again when that closes.
        m_animator.Play(STATE_OUT, 0);
        SoundUtility.PlayMenuSE(OutGame_SE.Customizing_Transmit_Success);
        if (
            MenuUtility.InstantiateSelectDialog("TEXT_ID_TRANSPLANT", "TEXT_ID_OK", OnClickedButtonClose, text_sub: "", on_sub: null)
            is not { } dialog
        )
            return;
        dialog.ShowLight();
        // Joins the target's IDs with the source's rarity, so the icon shows what came out of the
        // transplant.
        var better = new TypePlate.IconInfo(
            chosen.InstanceId,
            target.itemId,
            source_item.rarity,
            m_manager.QivInfoManager?.GetQivInfo(chosen.InstanceId) ?? -1,
            upgrade: 0,
            flag_check: false,
            flag_non_active: false,
            text: "",
            MenuUtility.GetAwakenedSkillRank(source.InstanceId, 0),
            IconParts.BanType.Invalid
        );
        dialog.AddPartsObj(RewardLayout.Instantiate("TEXT_ID_TRANSPLANT_RESULT", [better]));
        // The reward's animation waits until the dialog is open, or part of it would run unseen.
        // The dialog is tested again because it may have gone by then.
        dialog.OnOpened.AddListener(() => dialog.OrNull()?.GetComponentInChildren<RewardLayout>()?.Play());
    }

    /// <summary>Back to where the part came from, or on to the next transplant.</summary>
    public void OnClickedButtonClose()
    {
        if (IsDestroyed)
            return;
        // An inventory entrance without a base part has no detail to return to, so it falls
        // through to the last case.
        if (m_select_info is { EntranceType: EntranceType.Inventry, BaseItemInfo: { } part })
            WorkshopRoads.PartDetail(m_manager, m_select_info.SelectPositionId, part.InstanceId);
        else if (m_select_info.EntranceType == EntranceType.Tuneup)
            WorkshopRoads.TuneUpList(m_manager, m_select_info.SelectPositionId, m_select_info.BaseItemInfo?.InstanceId ?? 0);
        else
        {
            // Emptied so that the next transplant doesn't begin with the parts of this one, of
            // which the source has been used.
            m_select_info.BaseItemInfo = null;
            m_select_info.ConsumeItemInfoList = null;
            MenuWorkshopTransplantMain.ChangeScene(m_manager, m_select_info);
        }
    }
}
