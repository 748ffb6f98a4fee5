/*
 * Shows one piece of music as a row that passes its click to OnSelected; whoever makes the row
 * sets that callback and switches the check mark through CheckMark.
 */
namespace Tavrin.Client.Menu;

/// <summary>A piece of music to choose.</summary>
public sealed class MusicRow : Component
{
    [SceneData]
    private TextTableText m_text = null!;

    [SceneData]
    private GameObject m_obj_check = null!;

    public Action? OnSelected { get; set; }
    public GameObject CheckMark => m_obj_check;

    public static MusicRow? Instantiate(string text_id)
    {
        MusicRow? made = Widget.Make<MusicRow>("Menu/EditCourse/MusicRow");
        if (made is not null)
            made.m_text.text = text_id;
        return made;
    }

    public void OnClickedButton() => OnSelected?.Invoke();
}
