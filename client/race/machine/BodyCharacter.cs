namespace Tavrin.Client.Race;

/// <summary>What the announcer calls a machine by: its colour, or one of the bodies that have lines of their own.</summary>
public enum BodyCharacter : short
{
    INVALID = 0,
    Color_Red = 100,
    Color_Pink,
    Color_Orange,
    Color_Yellow,
    Color_Green,
    Color_Blue,
    Color_Violet,
    Color_Black,
    Color_White,
    Color_Gray,
    Color_Brown,
    Color_Gold,
    Color_Silver,
    Color_Clear,
    Color_Metallic,
    Body_A = 200,
    Body_B,
    Body_C,
    Body_D,
}
