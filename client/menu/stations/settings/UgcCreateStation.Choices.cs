/*
 * Lets the player choose icon, name, description, tags and music of the station, each in its own
 * dialog. The choices go into fields shared with the rest of UgcCreateStation, and the labels are
 * refreshed from them; nothing is sent from here. An ordinary station gets its icon in two steps,
 * sign and then pin, while an official one picks straight from the official icons. Music differs
 * from the rest: it is taken over as soon as it is touched, so cancelling has to put the earlier
 * piece back.
 */
using System.Numerics;
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// What can be chosen for a station.
public sealed partial class UgcCreateStation
{
    private const int CELL = 104;
    /// <summary>
    /// Both lists are handed to the tag dialog and taken back from it, so they live on between
    /// openings; they are null until the first one.
    /// </summary>
    private List<string>? m_tag_texts;
    private List<bool>? m_tag_selected;

    /// <summary>
    /// Runs lazily, so the table is read again with each enumeration. Without the table there are
    /// no icons.
    /// </summary>
    private static IEnumerable<int> IconsOf(int icon_type)
    {
        if (MasterDataHolder.MasterDataUgcSymbolIcon is { } table)
            foreach (UgcSymbolIconMaster icon in table.EnumerateIconids(icon_type))
                yield return icon.symbolIconId;
    }

    private static IEnumerable<int> UserIcons => IconsOf(Ugc.SYMBOL_ICON_TYPE_USER);

    /// <summary>What stations may play, the usual first.</summary>
    internal static List<int> MusicIds
    {
        // Makes a new list at each call, empty without the table. A caller that works with indices
        // should hold on to one list, as OnClickedButtonBGM does.
        get
        {
            List<int> found = [];
            if (MasterDataHolder.MasterDataBgm is { } table)
                foreach (BgmMaster music in table.EnumerateItems(1))
                    found.Add(music.bgmId);
            return found;
        }
    }

    private static string NameOfMusic(int id) => TextTable.GetText($"TEXT_ID_BGM_{id}");

    private static (int Sub, int Pin) PartsOf(int icon)
    {
        SymbolIconCatalog.DecomposeIconID(icon, out _, out int sub, out int pin);
        return (sub, pin);
    }

    // The mark on the map: first the sign, then the pin

    public void OnClickedButtonSymbol()
    {
        SoundUtility.PlayMenuSE_GENERALPRESS();
        if (m_stock.IsCreateOfficialStation())
            ChooseIcon("PIN_ICON", [.. IconsOf(Ugc.SYMBOL_ICON_TYPE_OFFICIAL)], Take);
        else
            ChooseSubIcon();
    }

    private void ChooseSubIcon()
    {
        int pin = PartsOf(m_symbol_icon_id).Pin;
        // One entry for each sign, drawn with the present pin. With user icons (sub 1, pin 1), (1,
        // 2) and (2, 1) and pin 2 in use, the entries are (1, 2) and (2, 2). The second is not
        // among the user icons, so an entry must not be taken as the final icon.
        List<int> signs =
        [
            .. UserIcons
                .Select(static icon => PartsOf(icon).Sub)
                .Distinct()
                .Select(sub => SymbolIconCatalog.ComposeIconID(Ugc.SYMBOL_ICON_TYPE_USER, sub, pin)),
        ];
        ChooseIcon("SUB_ICON", signs, ChoosePinIcon);
    }

    /// <summary>
    /// Only the sub of the picked entry is used, to list the user icons that really exist with it.
    /// Cancelling leads back to the signs instead of ending the choice.
    /// </summary>
    private void ChoosePinIcon(int sign) =>
        ChooseIcon("PIN_ICON", [.. UserIcons.Where(icon => PartsOf(icon).Sub == PartsOf(sign).Sub)], Take, ChooseSubIcon);

    private void Take(int icon)
    {
        m_symbol_icon_id = icon;
        // The choice arrives through a closing callback, by which time the screen may be gone.
        if (!IsDestroyed)
            updateView();
    }

    private static void ChooseIcon(string what, List<int> icons, Action<int> on_chosen, Action? on_cancel = null)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText($"{TEXT}SYMBOL_{what}_TITLE"),
            text_execute: "",
            on_execute: null,
            "TEXT_ID_CANCEL",
            on_cancel
        );
        dialog?.AddPartsObj(UgcUtility.Centered($"{TEXT}SYMBOL_{what}_EXPLANATION"));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        if (
            GridElementsLayout.Instantiate(new GridElementsLayout.Arg(new Vector4(0, 40, 0, 40), new Vector2(CELL), new Vector2(24)))
            is not { } grid
        )
            return;
        // Element i shows icons[i]; OnClicked relies on this to turn its index back into an icon.
        for (int i = 0; i < icons.Count; i++)
            StationSymbolIconSetter.Instantiate(SymbolIconCatalog.Instance, icons[i], grid.AddElement(i, CELL, CELL).Transform);
        grid.OnClicked = index =>
        {
            SoundUtility.PlayMenuSE_GENERALPRESS();
            // on_chosen runs as the callback of Close, so the pin dialog that follows a sign is
            // opened by way of this one's closing.
            dialog.OrNull()?.Close(() => on_chosen(icons[index]));
        };
        dialog?.AddPartsObj(grid);
    }

    // Texts

    public void OnClickedButtonStationName() =>
        MenuNaming.OpenScene(
            TEXT + "NAME",
            STATION_NAME_LENGTH_MAX,
            m_station_name,
            name =>
            {
                m_station_name = name;
                updateView();
            },
            flag_confirm_online: true,
            add_limit_text: TEXT + "NAME_REQUIRED"
        );

    public void OnClickedButtonDescription() =>
        MenuCommentDialog.OpenScene(
            TEXT + "EXPLANATION_TITLE",
            STATION_DESCRIPTION_LENGTH_MAX,
            m_description,
            TEXT + "EXPLANATION_CAUTION",
            text =>
            {
                m_description = text;
                updateView();
            }
        );

    public void OnClickedButtonStationTag()
    {
        // Sets the kept ticks back to the accepted tags, so that ticks from a cancelled dialog
        // don't return. Tag ids start at 1 and the list at 0, so entry 0 stands for tag 1. At the
        // first opening the list is null and the loop doesn't run.
        for (int i = 0; i < m_tag_selected?.Count; i++)
            m_tag_selected[i] = m_tag_Ids.Contains(i + 1);
        (m_tag_texts, m_tag_selected) = UgcUtility.OpenSelectStationTagDialog(
            new UgcUtility.SelectStationTagDialogArg
            {
                title = TextTable.GetText(TEXT + "STATION_TAG_TITLE"),
                explanation = TextTable.GetText(TEXT + "STATION_TAG_EXPLANATION"),
                on_over_tag_count_limit = TextTable.GetText(TEXT + "TAG_LIMIT_ATTENSION"),
                tag_ids = m_tag_Ids,
                tag_texts = m_tag_texts,
                selected = m_tag_selected,
                on_ok = flags =>
                {
                    // The way back from ticks to ids: flags true, false, true give the tags 1 and
                    // 3.
                    m_tag_Ids = [.. Enumerable.Range(1, flags.Count).Where(tag => flags[tag - 1])];
                    updateView();
                },
            }
        );
    }

    /// <summary>Each piece plays when it is touched.</summary>
    public void OnClickedButtonBGM()
    {
        // Play overwrites m_bgm_id at every touch, so the value for the cancel key has to be
        // remembered before. The OK key needs no action, as the last piece touched is already in
        // the field.
        int before = m_bgm_id;
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText(TEXT + "BGM"),
            "TEXT_ID_OK",
            on_execute: null,
            "TEXT_ID_CANCEL",
            () => Play(before)
        );
        List<int> music = MusicIds;
        var box = CheckBox.Choose(music.Select(NameOfMusic), music.IndexOf(before), cell_width: 760, on_selected: index =>
            Play(music[index])
        );
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list || box is null)
            return;
        list.AddPlateObj(box.GameObject);
        dialog?.AddPartsObj(list);
        Play(before);

        // Changes field, label and sound together, so that what is heard is also what would be
        // sent.
        void Play(int id)
        {
            m_bgm_id = id;
            m_bgm_text.Text = NameOfMusic(id);
            SoundUtility.PlayBGM(id);
        }
    }
}
