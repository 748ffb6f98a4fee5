using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>Features that open when a map of the world is cleared.</summary>
public sealed partial class MenuTutorialManager
{
    public static bool CheckButtonLock(ButtonLockMaster? data) => data is not null && Player is not null && !IsWorldCleared(data.openedWorldMapId);
    public static bool CheckButtonLock(int button_id) => CheckButtonLock(MasterDataHolder.ButtonLock?.GetButtonLock(button_id));

    // Only normal maps come one after the other; any other counts as cleared.
    private static bool IsWorldCleared(int world_map_id) => world_map_id is < 1000 or >= 2000 || Player?.clearNormalWorldMapId >= world_map_id;

    /// <summary>The lock of a link's destination; 0 when it has none.</summary>
    public static int ConvertSceneIdToButtonId(string scene_name) => scene_name switch
    {
        "season_cup" => Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP,
        "pvp_course" => Definitions.Button.FOOTER_GREAT_PRIZE_PVP,
        "ugc_map" or "ugc_mystation" => Definitions.Button.FOOTER_GREAT_PRIZE_UGC,
        "user_cup" => Definitions.Button.FOOTER_RACE_USER_CUP,
        "course_edit" => Definitions.Button.FOOTER_RACE_COURSE_EDIT,
        "friend_match" => Definitions.Button.FOOTER_RACE_EVERYONE,
        "workshop" => Definitions.Button.FOOTER_MACHINE_WORKSHOP,
        "team" => Definitions.Button.HOME_TEAM,
        _ => scene_name.StartsWith("world_limited", StringComparison.Ordinal) ? Definitions.Button.WORLD_TAB_LIMITED : 0,
    };

    /// <summary>What opens with a map; none without the table.</summary>
    public static List<ButtonLockMaster>? GetUnlockButtonList(int world_map_id) => MasterDataHolder.ButtonLock?.Rows.Where(row => row.openedWorldMapId == world_map_id).ToList();

    /// <summary>Puts the lock on a button, or takes it off.</summary>
    public static void UpdateViewLockObject(GameObject? button_obj, int button_id)
    {
        if (button_obj == null || MasterDataHolder.ButtonLock is not { } table) return;
        DestroyLockObject(button_obj);
        if (table.GetButtonLock(button_id) is { } row && CheckButtonLock(row)) MenuTutorialLock.Instantiate(new MenuTutorialLock.Arg(row.openedWorldMapId, button_obj!.RectTransform));
    }

    public static void DestroyLockObject(GameObject? button_obj)
    {
        if (button_obj == null) return;
        foreach (Transform child in button_obj!.Transform.Children.ToArray())
        {
            if (child.GetComponent<MenuTutorialLock>() is null) continue;
            child.SetParent(null, false);
            EngineObject.Destroy(child.GameObject);
        }
    }

    /// <summary>Says what opens a locked button; whoever was tapped then does nothing.</summary>
    public static bool OnClickedButtonLock(int button_id)
    {
        if (MasterDataHolder.ButtonLock?.GetButtonLock(button_id) is not { } row || !CheckButtonLock(row)) return false;
        MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_LOCKED_BUTTON", MenuTutorialLock.NumberOf(row.openedWorldMapId)));
        return true;
    }
}

/// <summary>The lock on a button, with the number of the world that opens it.</summary>
public sealed class MenuTutorialLock : Component
{
    public const string PREFAB_PATH = "Menu/Tutorial/Tutorial_Rock";

    public sealed record Arg(int WorldMapId, RectTransform? Parent);

    [SceneData] private Label? m_text_level;

    public static MenuTutorialLock? Instantiate(Arg arg)
    {
        MenuTutorialLock? made = Widget.Make<MenuTutorialLock>(PREFAB_PATH, arg.Parent);
        if (made?.m_text_level is { } text) text.Text = NumberOf(arg.WorldMapId).ToString();
        return made;
    }

    /// <summary>Map 1010 is world 1, 1015 a world of its own: 15.</summary>
    internal static int NumberOf(int world_map_id) => world_map_id % 1000 is var number && number % 10 == 0 ? number / 10 : number;
}
