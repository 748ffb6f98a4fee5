/*
 * Keeps a switch, its picture and the number of batteries in step. The screen feeds in the stored
 * choice and the count; a tap flips the switch and reports it through onSwitched, or shows a
 * message when there are no batteries.
 */
namespace Tavrin.Client.Menu;

/// <summary>Whether a strong battery goes into the race.</summary>
public sealed class MenuPvpRaceSelectBattery : Component
{
    [SceneData]
    private Label m_text_battery = null!;

    /// <summary>Off, on.</summary>
    [SceneData]
    private UIImageContainer m_image_battery = null!;

    private int m_count_battery;

    public event Action<bool>? onSwitched;
    public bool FlagUseBattery { get; private set; }

    /// <summary>Without one the race goes on an ordinary battery.</summary>
    public void SetBatteryCount(int count)
    {
        m_count_battery = count;
        m_text_battery.Text = count.ToCommaString();
        MenuTutorialManager.LookOff(m_image_battery.GameObject, count < 1); // a touch tells where there are more
        // The count has the last word, so it must be set after the stored choice. Switching off
        // here does not raise onSwitched, which only a tap does, so the choice stored by a
        // listener stays as it was.
        if (count < 1)
            SetFlagUseBattery(false);
    }

    public void SetFlagUseBattery(bool uses)
    {
        FlagUseBattery = uses;
        m_image_battery.Index = uses ? 1 : 0;
    }

    public void OnClickedButtonBattery()
    {
        if (m_count_battery < 1)
        {
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText(
                    "TEXT_ID_ATTENTION_PURCHASE_SHOP",
                    MenuUtility.GetItemName(MenuRaceSelectManager.BatteryItemIdPower) ?? ""
                ),
                flag_error_se: true
            );
            return;
        }
        SetFlagUseBattery(!FlagUseBattery);
        onSwitched?.Invoke(FlagUseBattery);
        if (FlagUseBattery)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_set_Battery_Decide);
    }
}
