/*
 * Translates between the number of a stamp and the text that stands for it in a post, and lets the
 * player choose one. The dialog hands over the text, and a reader of posts finds the number again
 * through ConvertStampID.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>Pictures that can be posted in place of words.</summary>
public static class StampIDList
{
    private const float CELL_SIZE = 190;

    /// <summary>
    /// Starts at 1, which leaves 0 free to mean no stamp: a count of 3 gives 1, 2 and 3.
    /// </summary>
    public static IEnumerable<int> IDList => Enumerable.Range(1, ChatStamp.Count);

    public static string ConvertStampText(int stamp_id) => ChatStamp.NameOf(stamp_id);

    /// <summary>0 for a text that names none.</summary>
    public static int ConvertStampID(string stamp_text) => IDList.FirstOrDefault(id => ConvertStampText(id) == stamp_text);

    public static bool IsStampText(string text) => ConvertStampID(text) != 0;

    /// <summary>The player picks one; the call gets its text.</summary>
    public static SelectDialog? InstantiateDialog(Action<string> on_select_stamp)
    {
        // The check box reports a position in this list, not a stamp number: position 0 is stamp
        // 1.
        List<string> stamps = [.. IDList.Select(ConvertStampText)];
        var choice = CheckBox.Instantiate(
            new CheckBox.Arg(
                "/Menu/Stamp",
                "Texture/",
                [.. stamps],
                [.. stamps.Select((_, i) => i == 0)],
                flag_multi: false,
                parent: null,
                CELL_SIZE
            )
            {
                ButtonCellHeight = CELL_SIZE,
            }
        );
        // The choice is read on the confirming click. With no check box or a negative position the
        // first stamp is sent, which is also the one marked at the start.
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_TEAM_BBS_STAMP_SELECT_TITLE",
            "TEXT_ID_TEAM_BBS_STAMP_POST",
            () => on_select_stamp(stamps[Math.Max(0, choice?.Chosen ?? 0)]),
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_TEAM_BBS_STAMP_SELECT", flag_center: true)));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog?.AddPartsObj(choice);
        return dialog;
    }
}
