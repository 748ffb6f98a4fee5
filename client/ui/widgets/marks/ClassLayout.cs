/*
 * Makes an emblem from its template under the given parent and loads the class image into it.
 * Instantiate returns null when Widget.Make gives nothing; ChangeInfo can be called again to turn
 * the same emblem into another class.
 */
namespace Tavrin.Client.Ui;

/// <summary>The emblem of a racer's class.</summary>
public sealed class ClassLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ClassLayout";

    public sealed class Arg(string class_name, Transform? parent)
    {
        public string ClassName { get; set; } = class_name;
        public Transform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Image m_image_class = null!;

    public static ClassLayout? Instantiate(Arg arg)
    {
        ClassLayout? made = Widget.Make<ClassLayout>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.ClassName);
        return made;
    }

    public void ChangeInfo(string class_name) => ItemSprites.LoadCommon(m_image_class, class_name);
}
