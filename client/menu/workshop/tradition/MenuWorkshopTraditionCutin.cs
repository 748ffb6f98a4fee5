/*
 * Shows the icons of the body that gets the skill and of what is spent on it, then plays a film
 * over them. Setup starts the icon loads; Load and HasLoaded share the count m_loading, so the
 * film waits for the last icon. The action given to OpenScene is handed to PlayFilm along with the
 * film's name. Once the scene has gone, OnDestroyed may lead back to the choice of a place on the
 * body.
 */
using Tavrin.Protocol;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>The film of a tradition. It stays under the result; when it has gone the body is shown again.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopTraditionCutin : WorkshopOverlay
{
    private sealed record Opening(Action? OnFinished) : WorkshopOpening;

    [SceneData]
    private Image m_image_body_parts = null!;

    [SceneData]
    private Image m_image_body_parts_2 = null!;

    /// <summary>A book or the like, and a body.</summary>
    [SceneData]
    private Image[] m_image_material = [];

    [SceneData]
    private Image[] m_image_material_2 = [];
    private Action? m_on_finished;
    private int m_loading;

    public static SceneRequest? OpenScene(SelectInfo select_info, MenuPitboxManager manager, Action? on_finished) =>
        Open(SceneID.WorkshopTraditionCutin, new Opening(on_finished) { Manager = manager, Selection = select_info });

    public static void CloseScene() => SceneStock.GetSceneObject(SceneID.WorkshopTraditionCutin)?.CloseSelfScene();

    private protected override void Setup(WorkshopOpening opening)
    {
        m_on_finished = (opening as Opening)?.OnFinished;
        foreach (Image image in m_image_material.Concat(m_image_material_2))
            image.GameObject.SetActive(false);
        // Setup holds one count of its own until its closing HasLoaded call. Without it, an icon
        // that arrives at once could bring the count to 0 and start the film before the other
        // loads are asked for. With two body and two material images, and none early, it climbs
        // from 1 to 5 and five calls bring it to 0.
        m_loading = 1;
        if (m_select_info.BaseItemInfo?.SimpleItem is { } body)
            Load(body.itemId, m_image_body_parts, m_image_body_parts_2);
        List<SelectItemInfo> consumed = m_select_info.ConsumeItemInfoList ?? [];
        // An entry with an instance id above 0 goes before the others wherever it stands in the
        // list; failing that the first is shown, and an empty list shows no material.
        if ((consumed.Find(static chosen => chosen.InstanceId > 0) ?? consumed.FirstOrDefault())?.SimpleItem is { } material)
        {
            int kind = ItemID.GetSubCategory(material.itemId) == SUB_CATEGORY_PARTS_BODY ? 1 : 0;
            Load(material.itemId, m_image_material.ElementAtOrDefault(kind), m_image_material_2.ElementAtOrDefault(kind));
        }
        HasLoaded();
    }

    private void Load(int item_id, params Image?[] images)
    {
        // ElementAtOrDefault may hand in null. It is dropped before the count goes up, since an
        // image counted but never loaded would hold the film back for good.
        foreach (Image image in images.OfType<Image>())
        {
            m_loading++;
            MenuUtility.LoadIconSprite(image, item_id, IconSpriteType.Large, _ => HasLoaded());
        }
    }

    private void HasLoaded()
    {
        // An icon can still arrive after the scene has gone, and then no film may start.
        if (--m_loading > 0 || IsDestroyed)
            return;
        PlayFilm("WorkshopTraditionCutin" + FilmOf(m_select_info.ConsumeItemInfoList), m_on_finished);
        SoundUtility.PlayMenuSE(OutGame_SE.Customizing_Inherit_Scene);
    }

    /// <summary>Three films: books alone, a body with its main skill, and one that has learnt more.</summary>
    private static string FilmOf(List<SelectItemInfo>? consumed)
    {
        string film = "";
        foreach (SelectItemInfo chosen in consumed ?? [])
        {
            if (
                ItemID.GetSubCategory(chosen.SimpleItem?.itemId ?? 0) != SUB_CATEGORY_PARTS_BODY
                || UserDataHolder.ItemListParts.GetItemDataByInstanceID(chosen.InstanceId) is not { } part
            )
                continue;
            // One skill outside place 0 settles it. A body without one only sets "2" and the
            // search goes on, as a later body may still give "3".
            if (part.bodySkillList.Exists(static skill => skill.slot != 0 && skill.bodySkillId > 0))
                return "3";
            film = "2";
        }
        return film;
    }

    protected override void OnDestroyed()
    {
        // The move is made only while the item selection is the active scene, so a change to some
        // other screen or a running error transition isn't overridden.
        if (!ErrorTransition.IsInProgress && SceneStock.IsActiveScene(SceneID.WorkshopSelectItem))
            MenuWorkshopTraditionMain.ChangeScene(m_manager, m_select_info);
    }
}
