/*
 * Orders a picture of a course from a CourseImageCreator at the size of its own rectangle and
 * shows it when it arrives. At most one order is pending, since SetCourse cancels the one before.
 * The component owns the sprites it receives and disposes them when they are replaced or when it
 * is destroyed.
 */
namespace Tavrin.Client.Ui;

/// <summary>An image that shows a small picture of a course, of its own size.</summary>
public sealed class CourseImage : Component
{
    private Image? m_image;
    /// <summary>
    /// The sprite the image had when first looked up; it was not made for this component, so
    /// ReleaseSprite spares it.
    /// </summary>
    private Sprite? m_default_sprite;
    private CourseImageCreator.QueueEntry? m_image_creator_queue_entry;

    private Image? image
    {
        get
        {
            if (m_image is null && (m_image = GetComponent<Image>()) is not null)
                m_default_sprite = m_image.Sprite;
            return m_image.OrNull();
        }
    }

    public void SetCourse(CourseImageCreator? creator, CourseRecord? course)
    {
        m_image_creator_queue_entry?.Cancel();
        if (!creator.IsAlive() || course is null)
        {
            ClearCourse();
            return;
        }
        if (image is null || RectTransform is not { } node)
            return;
        m_image_creator_queue_entry = creator.CreateSprite(
            this,
            course,
            bg_display: false,
            (int)node.Rect.Width,
            (int)node.Rect.Height,
            sprite =>
            {
                m_image_creator_queue_entry = null;
                // The image can be gone by the time the picture is ready; nobody else would then
                // dispose the sprite.
                if (image is null)
                {
                    sprite.Dispose();
                    return;
                }
                ReleaseSprite();
                GameObject.SetActive(true);
                image.Sprite = sprite;
            }
        );
    }

    public void ClearCourse()
    {
        m_image_creator_queue_entry?.Cancel();
        m_image_creator_queue_entry = null;
        // Only hides the object; the old sprite stays until the next picture or the end of the
        // component.
        GameObject.SetActive(false);
    }

    private void ReleaseSprite()
    {
        if (m_image is { Sprite: { } shown } && !ReferenceEquals(shown, m_default_sprite))
            shown.Dispose();
    }

    protected override void OnDestroyed()
    {
        m_image_creator_queue_entry?.Cancel();
        ReleaseSprite();
        if (m_image is not null)
            m_image.Sprite = null;
    }
}
