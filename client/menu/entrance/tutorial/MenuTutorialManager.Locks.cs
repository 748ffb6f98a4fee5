using Tavrin.Protocol.Master;
using static Tavrin.Protocol.Definitions.Button;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Buttons that open only when a world map has been cleared, or a stage of the first one.
public sealed partial class MenuTutorialManager
{
    public static bool CheckButtonLock(ButtonLockMaster? data) =>
        data is not null && Player is not null && !MenuWorldManager.CheckClearNormalWorldMap(data.openedWorldMapId);

    public static bool CheckButtonLock(int button_id) => CheckButtonLock(MasterDataHolder.ButtonLock?.GetButtonLock(button_id));

    /// <summary>Maps are numbered in tens: 2, or 1-3 for a stage of the first one. Those between have no number that a player
    /// knows.</summary>
    internal static string WorldNumber(int world_map_id) =>
        IsStage(world_map_id) ? $"1-{world_map_id - MAIN_STORY_FIRST_STAGES}"
        : world_map_id % 10 == 0 ? (world_map_id % 1000 / 10).ToString()
        : "";

    private static bool IsStage(int world_map_id) => world_map_id is > MAIN_STORY_FIRST_STAGES and < MAIN_STORY_FIRST_MAP;

    /// <summary>Tells the player why a button does nothing yet; true for such a button.</summary>
    public static bool OnClickedButtonLock(int button_id)
    {
        if (MasterDataHolder.ButtonLock?.GetButtonLock(button_id) is not { } row || !CheckButtonLock(row))
            return false;
        int map = IsStage(row.openedWorldMapId) ? MAIN_STORY_FIRST_MAP : row.openedWorldMapId;
        MenuUtility.InstantiateMessageBoxOk(
            TextTable.GetText(
                map == row.openedWorldMapId ? "TEXT_ID_LOCKED_BUTTON" : "TEXT_ID_LOCKED_BUTTON_STAGE",
                TextTable.GetText($"TEXT_ID_WORLD_MAP_{map}"),
                row.openedWorldMapId - MAIN_STORY_FIRST_STAGES
            )
        );
        return true;
    }

    /// <summary>The lock of what a link leads to; 0 for none.</summary>
    public static int ConvertSceneIdToButtonId(string scene_name) =>
        scene_name switch
        {
            "season_cup" => FOOTER_GREAT_PRIZE_OFFICIAL_CUP,
            "pvp_course" => FOOTER_GREAT_PRIZE_PVP,
            "ugc_mystation" => FOOTER_GREAT_PRIZE_UGC,
            "user_cup" => FOOTER_RACE_USER_CUP,
            "course_edit" => FOOTER_RACE_COURSE_EDIT,
            "friend_match" => FOOTER_RACE_EVERYONE,
            "workshop" => FOOTER_MACHINE_WORKSHOP,
            "team" => HOME_TEAM,
            _ => scene_name.StartsWith("world_limited", StringComparison.Ordinal) ? WORLD_TAB_LIMITED
            : scene_name.StartsWith("ugc_map", StringComparison.Ordinal) ? FOOTER_GREAT_PRIZE_UGC
            : 0,
        };

    /// <param name="highest_before">The highest map that was cleared before: its locks and all lower ones are open already.</param>
    public static List<ButtonLockMaster>? GetUnlockButtonList(int world_map_id, int highest_before) =>
        MasterDataHolder
            .ButtonLock?.Rows.Where(row => row.openedWorldMapId > highest_before && row.openedWorldMapId <= world_map_id)
            .ToList();

    public static void UpdateViewLockObject(GameObject? button_obj, int button_id)
    {
        if (!button_obj.IsAlive() || MasterDataHolder.ButtonLock is not { } table)
            return;
        DestroyLockObject(button_obj);
        if (table.GetButtonLock(button_id) is not { } row || !CheckButtonLock(row))
            return;
        MenuTutorialLock.Instantiate(row.openedWorldMapId, button_obj.RectTransform);
        button_obj.GetComponent<StateLook>()?.Rest = MenuTutorialLock.LOOK;
    }

    /// <summary>A key that refuses now looks like it, but still says why when it is tapped.</summary>
    public static void LookOff(GameObject? key, bool is_off)
    {
        if (key.OrNull()?.GetComponent<StateLook>() is { } look)
            look.Rest = is_off ? MenuTutorialLock.LOOK : "";
        else
            key.OrNull()?.GetOrAddComponent<CanvasGroup>().Alpha = is_off ? FADED : 1;
    }

    /// <summary>The way on that the player wants here is yellow, unless it is off.</summary>
    public static void LookMain(GameObject? key, bool is_main)
    {
        if (key.OrNull()?.GetComponent<StateLook>() is { Rest: not MenuTutorialLock.LOOK } look)
            look.Rest = is_main ? "main" : "";
    }

    private const float FADED = 0.6f;

    public static void DestroyLockObject(GameObject? button_obj)
    {
        if (!button_obj.IsAlive())
            return;
        button_obj.GetComponent<StateLook>()?.Rest = "";
        for (int i = button_obj.Transform.ChildCount - 1; i >= 0; i--)
            if (button_obj.Transform.GetChild(i).GetComponent<MenuTutorialLock>() is { } mark)
                EngineObject.Destroy(mark.GameObject);
    }
}
