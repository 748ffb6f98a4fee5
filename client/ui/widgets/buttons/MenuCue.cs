/*
 * Names the numbers of menu sounds as compile-time constants, so other assemblies keep the old
 * number after a change until they are built again.
 */
namespace Tavrin.Client.Ui;

/// <summary>The menu sounds that widgets play.</summary>
public static class MenuCue
{
    public const int Setting_Common_Decide = 25, Setting_Chassis_Decide = 28, Setting_Remove_Part = 33;
    public const int Menu_General_Press = 2, Menu_General_Normal_Decide = 3, Menu_General_Final_Decide = 4, Menu_General_Tap_Cancel = 5, Menu_General_Error = 7, Unboxing_KitBox = 71, Unwrapping_Parts = 72,
        Home_Getting_Reward = 156,
        Menu_Shop_Press_Master = 80, Menu_Shop_Press_Pouch = 81, Menu_Shop_Press_Box = 82, Menu_Shop_Buy_Decide = 83;
}
