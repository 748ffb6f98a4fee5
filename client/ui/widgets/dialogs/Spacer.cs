/*
 * Makes a gap from one of three templates; a type without its own, such as Num, gets the normal
 * one. The parent may be null if the spacer is placed later, as MessageBox does through
 * AddPartsObj.
 */
namespace Tavrin.Client.Ui;

/// <summary>A gap between the contents of a dialog.</summary>
public sealed class Spacer : Component
{
    public enum SpacerType
    {
        Normal,
        Large,
        Arrow,
        Num,
    }

    public const string TEMPLATE_PATH_NORMAL = "Menu/Common/Spacer",
        TEMPLATE_PATH_LARGE = "Menu/Common/SpacerL",
        TEMPLATE_PATH_ARROW = "Menu/Common/SpacerArrow";

    public sealed record Arg(RectTransform? Parent, SpacerType SpacerType = SpacerType.Normal);

    public static Spacer? Instantiate(Arg arg) =>
        Widget.Make<Spacer>(
            arg.SpacerType switch
            {
                SpacerType.Large => TEMPLATE_PATH_LARGE,
                SpacerType.Arrow => TEMPLATE_PATH_ARROW,
                _ => TEMPLATE_PATH_NORMAL,
            },
            arg.Parent
        );
}
