using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A part carries at most one of eleven marks, each a bit of its status.
public static partial class MenuUtility
{
    /// <summary>No mark, then the marks by number.</summary>
    public static readonly int[] FavoriteList = [0, .. Enumerable.Range(2, 11).Select(bit => 1 << bit)];

    // Players know the marks by their pictures, and these have an order of their own.
    private static readonly int[] s_favorite_pictures = [0, 6, 1, 3, 4, 2, 5, 7, 8, 9, 10, 11];

    /// <summary>A common picture; empty for no mark.</summary>
    public static string GetFavoriteSpriteName(int favorite_index) =>
        favorite_index > 0 && favorite_index < s_favorite_pictures.Length ? "CM_Mark" + s_favorite_pictures[favorite_index] : "";

    public static int GetFavorite(Item? item) => FavoriteList[ConvStatusToFavoriteIndex(item?.status ?? 0)];

    public static int GetFavorite(long parts_instance_id) =>
        parts_instance_id < 1 ? 0 : GetFavorite(GetItemDataParts(parts_instance_id, is_storage_list: true));

    public static int ConvStatusToFavoriteIndex(int status) => Math.Max(0, Array.FindIndex(FavoriteList, mark => (status & mark) != 0));

    /// <summary>The status with this mark alone; index 0 takes every mark away.</summary>
    public static int SetFavorite(int status, int favorite_index) =>
        status & ~FavoriteList.Sum() | ((uint)favorite_index < FavoriteList.Length ? FavoriteList[favorite_index] : 0);
}
