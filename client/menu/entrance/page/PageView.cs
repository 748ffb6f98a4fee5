using System.Collections;
using System.Numerics;
using System.Text;

namespace Tavrin.Client.Menu;

/// <summary>
/// Shows a page of the game's site as part of a screen. Links lead on inside the panel; buttons send their value to the screen, and
/// so do absolute links where the screen asks for them. A desktop has no browser to embed, and these pages need none.
/// </summary>
public sealed class PageView : Component, IFetched
{
    private const int LONGEST_PAGE = 1 << 20,
        LONGEST_PICTURE = 8 << 20;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_content = null!;

    [SceneData]
    private Label m_block_title = null!;

    [SceneData]
    private Label m_block_heading = null!;

    [SceneData]
    private Label m_block_text = null!;

    [SceneData]
    private RectTransform m_block_point = null!;

    [SceneData]
    private RectTransform m_block_cells = null!;

    [SceneData]
    private RectTransform m_block_link = null!;

    [SceneData]
    private RawImage m_block_picture = null!;

    private readonly List<GameObject> m_shown = [];
    private readonly List<Texture> m_pictures = [];
    private Routine? m_loading;
    private Uri? m_address;

    /// <summary>The page that the last link has left, and how it was scrolled.</summary>
    private (string Path, float Place) m_before;

    /// <summary>The link that leads back to the page before.</summary>
    private PageBlock? m_way_back;

    /// <summary>Where the next page begins: at its top, unless a link leads back to it.</summary>
    private float m_place = 1;

    /// <summary>Asked for while it was hidden.</summary>
    private string? m_waiting;

    public bool IsLoading => m_loading is { IsOver: false };
    public Action<string>? OnMessage { get; set; }

    /// <summary>Whether there was an answer.</summary>
    public Action<bool>? OnLoaded { get; set; }

    public bool HasWayBack => m_way_back is not null;

    /// <summary>Told the title and the height of each page. Who listens shows the title, the page doesn't.</summary>
    public Action<string, float>? OnShown { get; set; }

    /// <summary>Absolute links go to the screen, which opens them in the browser of the device.</summary>
    public bool SendsLinks { get; set; }

    public void Load(string address)
    {
        m_loading?.Stop();
        if (IsActiveAndEnabled)
            (m_waiting, m_loading) = (null, StartRoutine(LoadPage(address)));
        else
            m_waiting = address;
    }

    /// <summary>Writes into the page what it leaves to the game. Where that is nothing, the whole line goes.</summary>
    public void Replace(string keyword, string text)
    {
        foreach (GameObject block in m_shown)
        foreach (Label label in block.GetComponentsInChildren<Label>().Where(label => label.Text.Contains(keyword)).ToArray())
        {
            label.Text = label.Text.Replace(keyword, text);
            if (text.Length == 0)
                block.SetActive(false);
        }
    }

    /// <summary>Follows the page's own link to the page before.</summary>
    public bool GoBack()
    {
        if (m_way_back is not { } link)
            return false;
        m_way_back = null;
        Follow(link);
        return true;
    }

    protected override void OnEnabled()
    {
        if (m_waiting is { } address)
            Load(address);
    }

    private IEnumerator LoadPage(string address)
    {
        yield return null; // nothing that is asked for arrives in the same frame
        bool is_known = Uri.TryCreate(address, UriKind.Absolute, out m_address) && m_address.Scheme is "http" or "https";
        using WebRequest? request = is_known ? new WebRequest(address) { LongestAnswer = LONGEST_PAGE }.Send() : null;
        if (request is not null)
            yield return request;
        bool has_answer = request is { Answer.Length: > 0 };
        Show(
            has_answer
                ? PageBlocks.Read(Encoding.UTF8.GetString(request!.Answer))
                : [new PageBlock(PageBlock.BlockKind.Text, TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"))]
        );
        m_loading = null;
        OnLoaded?.Invoke(has_answer);
    }

    private void Show(IReadOnlyList<PageBlock> blocks)
    {
        Clear();
        m_way_back = blocks.FirstOrDefault(LeadsBack);
        string title = OnShown is not null && blocks.FirstOrDefault() is { Kind: PageBlock.BlockKind.Title } first ? first.Text : "";
        foreach (PageBlock block in title.Length > 0 ? blocks.Skip(1) : blocks)
            m_shown.Add(Make(block));
        if (OnShown is not null)
        {
            App.Current.Interface.LayoutNow();
            OnShown(title, m_content.Rect.Height);
        }
        if (m_place < 1)
            App.Current.Interface.LayoutNow();
        m_scroll_rect.StopMoving();
        m_scroll_rect.NormalizedPosition = new Vector2(1, m_place);
        m_place = 1;
    }

    private GameObject Make(PageBlock block)
    {
        GameObject made = Instantiate(TemplateOf(block.Kind), m_content);
        made.SetActive(true);
        Label[] labels = made.GetComponentsInChildren<Label>(includeInactive: true);
        if (block.Cells is { } cells)
            for (int i = 0; i < cells.Count; i++)
                (i == 0 ? labels[0] : Instantiate(labels[0], made.Transform)).Text = cells[i];
        else if (labels.Length > 0)
            labels[^1].Text = block.Text;
        if (made.GetComponent<Button>() is { } button)
            button.Clicked.AddListener(() => Follow(block));
        if (block.Kind == PageBlock.BlockKind.Picture)
            StartRoutine(LoadPicture(made.GetComponent<RawImage>()!, block.Target));
        return made;
    }

    private GameObject TemplateOf(PageBlock.BlockKind kind) =>
        kind switch
        {
            PageBlock.BlockKind.Title => m_block_title.GameObject,
            PageBlock.BlockKind.Heading => m_block_heading.GameObject,
            PageBlock.BlockKind.Point => m_block_point.GameObject,
            PageBlock.BlockKind.Cells => m_block_cells.GameObject,
            PageBlock.BlockKind.Picture => m_block_picture.GameObject,
            PageBlock.BlockKind.Key when SceneStock.Contains(SceneID.Title) => m_block_point.GameObject, // the game hasn't begun
            PageBlock.BlockKind.Link or PageBlock.BlockKind.Key => m_block_link.GameObject,
            _ => m_block_text.GameObject,
        };

    private void Follow(PageBlock block)
    {
        if (block.Kind == PageBlock.BlockKind.Key || SendsLinks && block.Target.StartsWith("http", StringComparison.OrdinalIgnoreCase))
            OnMessage?.Invoke(block.Target);
        else if (Uri.TryCreate(m_address, block.Target, out Uri? next))
        {
            bool leads_back = LeadsBack(block);
            m_place = leads_back ? m_before.Place : 1;
            m_before = leads_back ? default : (m_address!.AbsolutePath, m_scroll_rect.NormalizedPosition.Y);
            Load(next.AbsoluteUri);
        }
    }

    private bool LeadsBack(PageBlock block) =>
        block.Kind == PageBlock.BlockKind.Link
        && Uri.TryCreate(m_address, block.Target, out Uri? next)
        && next.IsAbsoluteUri
        && next.AbsolutePath == m_before.Path;

    private IEnumerator LoadPicture(RawImage image, string source)
    {
        if (!Uri.TryCreate(m_address, source, out Uri? address) || address.Scheme is not ("http" or "https"))
            yield break;
        using var request = new WebRequest(address.AbsoluteUri) { LongestAnswer = LONGEST_PICTURE };
        yield return request.Send();
        if (!image.IsAlive() || request.Outcome != WebOutcome.Success)
            yield break;
        if (Read(request.Answer) is not { } picture)
            yield break;
        m_pictures.Add(picture);
        image.Texture = picture;
    }

    private static Texture? Read(byte[] encoded)
    {
        try
        {
            return Texture.FromImage(encoded);
        }
        catch (Exception e) when (e is ArgumentException or InvalidDataException or InvalidOperationException)
        {
            return null;
        }
    }

    private void Clear()
    {
        foreach (GameObject block in m_shown)
        {
            if (block == null)
                continue;
            block.Transform.SetParent(null, keepWorldPlacement: false);
            Destroy(block);
        }
        m_shown.Clear();
        m_pictures.ForEach(Destroy);
        m_pictures.Clear();
    }

    protected override void OnDestroyed() => m_pictures.ForEach(Destroy);
}
