using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>
/// A screen of the workshop: over the mat, beside the mechanic, behind the footer. It comes with the garage's manager and what has been
/// chosen so far, shows itself when its data is there, and hands both on to the next screen.
/// </summary>
public abstract class WorkshopScreen : MenuScreen
{
    private protected const int NO_CATEGORY = -1;

    private protected MenuPitboxManager m_manager = null!;
    private protected SelectInfo? m_select_info;
    private protected MenuWorkshopMechanic? m_workshop_mechanic;
    private bool m_hides_mechanic,
        m_is_left;

    /// <summary>A panel lies over the mechanic, who steps aside then: only the ends of her scarf would look out.</summary>
    private protected virtual bool CoversMechanic => false;

    /// <summary>Tables of the player that it needs.</summary>
    private protected virtual UserDataBase[] Tables => [UserDataHolder.MachineList, UserDataHolder.ItemListParts];
    private protected virtual bool NeedsBuffs => false;

    private protected static SceneRequest? Change(SceneID id, WorkshopOpening opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(id, opening);

    /// <summary>Reads what the screen gets beside manager and selection.</summary>
    private protected virtual void ReadOpening(WorkshopOpening opening) { }

    /// <summary>What the screen shows beside what all of them need.</summary>
    private protected virtual void Ask(Needs needs) { }

    private protected abstract Footer.ChangeSelectInfo FooterInfo { get; }

    protected override void Gather(Needs needs, object?[] arg)
    {
        WorkshopOpening opening = arg.Read<WorkshopOpening>();
        m_manager = opening.Manager ?? MenuPitboxManager.Instantiate();
        m_manager.SceneObject = m_scene_object;
        m_select_info = opening.Selection;
        ReadOpening(opening);
        if (MenuWorkshopMechanic.GetFacade() is null)
            needs.Scene(MenuWorkshopMechanic.AddScene());
        needs.Table(Tables);
        if (NeedsBuffs && (m_select_info ??= new SelectInfo()) is { TraditionBuffEventList: null })
            AskForBuffs(needs);
        needs.Footer(() => FooterInfo);
        Ask(needs);
    }

    /// <summary>Without an answer it goes on without events; the next screen asks again.</summary>
    private protected void AskForBuffs(Needs needs) =>
        needs.Answer(
            (Action done) =>
                m_manager.BuffEventListRequest(buffs =>
                {
                    m_select_info!.TraditionBuffEventList = buffs;
                    done();
                })
        );

    private protected override void Show()
    {
        m_workshop_mechanic = MenuWorkshopMechanic.GetFacade();
        m_scene_object.IsFrontOf ??= SceneID.WorkshopMechanic;
        base.Show();
        m_workshop_mechanic.OrNull()?.IllustIn(null);
        m_manager.ScrollPos = 1;
    }

    protected override void OnLateUpdate()
    {
        if (m_is_left || !m_obj_base.ActiveSelf || m_hides_mechanic == CoversMechanic)
            return;
        m_hides_mechanic = !m_hides_mechanic;
        if (m_hides_mechanic)
            m_workshop_mechanic.OrNull()?.IllustOut(null);
        else
            m_workshop_mechanic.OrNull()?.IllustIn(null);
    }

    /// <summary>After a refusal: another device may have used up what is chosen here.</summary>
    private protected void SeeWhatIsLeft(Action on_seen)
    {
        if (IsDestroyed || m_select_info is not { IsRefused: true } info)
            return;
        info.IsRefused = false;
        Fetch(
            needs => needs.Table(Tables),
            () =>
            {
                info.ForgetLost();
                on_seen();
            }
        );
    }

    /// <summary>The mechanic goes when another screen comes; the next one brings her back.</summary>
    private protected void Leave(SceneRequest? next, int cue = 0)
    {
        if (next is null)
            return;
        m_is_left = true;
        m_workshop_mechanic.OrNull()?.IllustOut(null);
        if (cue > 0)
            SoundUtility.PlayMenuSE(cue);
    }

    /// <summary>Back to where a part's own page brought the player in; false when they came by the workshop.</summary>
    /// <param name="cue_to_tuneup">What is heard on the way to the tune-up list.</param>
    private protected bool LeaveToEntrance(int position_id, int cue_to_tuneup = 0)
    {
        if (
            m_select_info
            is not { BaseItemInfo: { SimpleItem: { } item, InstanceId: var instance_id }, EntranceType: not EntranceType.Workshop } info
        )
            return false;
        if (info.EntranceType == EntranceType.Tuneup)
            Leave(WorkshopRoads.TuneUpList(m_manager, position_id, instance_id), cue_to_tuneup);
        else
            Leave(
                WorkshopRoads.PartDetail(m_manager, MenuUtility.ConvertPartsIDtoPositionID(item.itemId), instance_id),
                OutGame_SE.Menu_General_Tap_Cancel
            );
        return true;
    }

    private protected static void RunTutorial() =>
        MenuTutorialManager.ExecuteTutorial(static (_, _, _, _) => MenuTutorialManager.ClearTutorial(null));

    /// <summary>The part that is worked on, as its icon shows it.</summary>
    private protected void ShowBase(IconParts? icon)
    {
        if (m_select_info is not { HasBase: true, BaseItemInfo: { SimpleItem: { } item, InstanceId: var id } })
        {
            MenuUtility.SetupIconPartsCategory(icon, Definitions.PositionId.BODY);
            return;
        }
        MenuUtility.SetupIcon(
            icon,
            MenuUtility.ItemIconType.Rarity,
            id,
            item.itemId,
            item.rarity,
            PitOf(id),
            text: "",
            is_checked: false,
            is_active: true,
            awakened_rank: MenuUtility.GetAwakenedSkillRank(id, item.itemId)
        );
    }

    private protected int PitOf(long instance_id) => m_manager.QivInfoManager?.GetQivInfo(instance_id) ?? -1;
}
