/*
 * Builds the plates for light, driver, wing and cowl, and carries out a tap on them. OptionPlate
 * reads what the builder wears at the option's position; ChooseOption either opens a list or calls
 * equipOnOff, which saves through BodyOptions and redraws after the model is built.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuDressUpLighteningPlate;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// Light and driver lead to their lists. The body's own wing and cowl go off and on here: off is an item that takes their place and shows
// nothing.
public sealed partial class MenuDressUpLightening
{
    /// <summary>
    /// The values double as plate index and as the index given to ToItems; Num is their count and
    /// must stay last.
    /// </summary>
    public enum BodyOptionType
    {
        Led,
        Doll,
        Wing,
        Cowl,
        Num,
    }

    private const int BodyOptionMax = (int)BodyOptionType.Num;

    private Arg OptionPlate(BodyOptionType option)
    {
        (PlateType type, int position, bool has_place) = option switch
        {
            BodyOptionType.Led => (PlateType.Led, BODY_OPTION_LED, true),
            BodyOptionType.Doll => (PlateType.Doll, BODY_OPTION_DRIVER, Builder!.HasDriverLocator()),
            BodyOptionType.Wing => (PlateType.Wing, BODY_OPTION_WING, Builder!.HasDefaultWingParts()),
            _ => (PlateType.Cowl, BODY_OPTION_COWL, Builder!.HasDefaultCowlParts()),
        };
        MachineParts? worn = Builder!.GetPartsSetting(position)?.parts;
        bool is_switch = type is PlateType.Wing or PlateType.Cowl;
        // A missing place outranks a fitted part. Wing and cowl are blocked by a real part, but
        // not by the dummy that equipOnOff puts there.
        string attention =
            !has_place ? "TEXT_ID_ATTENTION_DISABLE_EQUIP"
            : is_switch && worn is not null && !CheckDummyParts(worn.partsId) ? "TEXT_ID_ATTENTION_EXIST_PARTS"
            : "";
        return new Arg(
            type,
            (int)option,
            GetPositionCategoryName((PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(position), flag_short: false)
        )
        {
            State =
                attention != "" ? StateType.Disable
                : !is_switch && worn is not null ? StateType.Finish
                : StateType.Enable,
            Select = is_switch && worn is null,
            Parts = is_switch ? null : worn,
            StringAttention = TextTable.GetText(attention),
            StringInfo = is_switch || worn is null ? "" : GetItemName(worn.partsId) ?? "",
        };
    }

    /// <summary>
    /// Wing and cowl are switched on the spot; anything that isn't light, driver or wing is treated
    /// as the cowl.
    /// </summary>
    private void ChooseOption(BodyOptionType option)
    {
        if (option is BodyOptionType.Led or BodyOptionType.Doll)
            ToItems(option == BodyOptionType.Led ? MenuDressUpSelectItem.MenuType.Led : MenuDressUpSelectItem.MenuType.Doll, (int)option);
        else
            equipOnOff(option == BodyOptionType.Wing ? BODY_OPTION_WING : BODY_OPTION_COWL);
    }

    private void equipOnOff(int position)
    {
        MachinePartsSetting? worn = Builder?.GetPartsSetting(position);
        // A real part in the position is left alone, as the switch would overwrite it; so is a
        // machine that is still being built.
        if (IsBuilding || worn is not null && !CheckDummyParts(worn))
            return;
        // An empty position gets the dummy, which hides the body's own wing or cowl; a dummy is
        // answered with null, which empties the position and brings it back.
        BodyOptions.Save(m_manager, m_visual_body_manager, position, worn is null ? CreateDummyPartsSetting(position)?.parts : null, () =>
        {
            // Runs after the server has accepted and the machine list is synchronised, by which
            // time the screen may be gone.
            if (!IsDestroyed)
                StartRoutine(ShowWhenBuilt());
        });
    }

    /// <summary>What a body has a place for is read from its model.</summary>
    private IEnumerator ShowWhenBuilt()
    {
        // OptionPlate asks the builder for locators and default parts, so drawing has to wait for
        // the finished model.
        while (IsBuilding)
            yield return null;
        updateView();
    }
}
