/*
 * Checks what CameraRaycaster tells about places seen from a camera at the origin: whether they
 * are visible, how far away they are and where their sound should be panned. A place is requested,
 * Flush answers the open requests for a camera, and TakeResult fetches the answer by its id. The
 * raycaster is one shared instance, held through handlers and gone once the last is released.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Race;

public sealed class CameraRaycasterTests : ClientTest
{
    private readonly Camera m_camera;
    private readonly CameraRaycaster.Handler m_handler;

    public CameraRaycasterTests()
    {
        m_camera = new GameObject("camera").AddComponent<Camera>();
        m_handler = CameraRaycaster.Instantiate();
    }

    public override void Dispose()
    {
        // The instance is static and would otherwise live on into the next test.
        CameraRaycaster.Destroy();
        base.Dispose();
    }

    private (bool is_visible, float distance, float vertical, float horizontal) Ask(Vector3 place)
    {
        int id = m_handler.Instance!.Request(place, require_calc_pan: true, -5);
        m_handler.Instance.Flush(m_camera);
        Assert.True(m_handler.Instance.TakeResult(id, out bool is_visible, out float distance, out float vertical, out float horizontal));
        m_handler.Instance.Flush(m_camera);
        Assert.False(m_handler.Instance.TakeResult(id, out _, out _, out _, out _)); // one frame later it is forgotten
        return (is_visible, distance, vertical, horizontal);
    }

    /// <summary>
    /// Horizontal pan goes round the camera: 0.5 is left, 1 ahead, 1.5 right and 2 behind. All
    /// places are 2 away and level, hence the constant distance and vertical 0.5.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 2, true, 1)]
    [InlineData(-2, 0, 0.001f, false, 0.5f)]
    [InlineData(2, 0, 0.001f, false, 1.5f)]
    [InlineData(0.001f, 0, -2, false, 2)]
    public void Places_are_told_by_how_they_lie_to_the_camera(float x, float y, float z, bool is_visible, float horizontal)
    {
        (bool is_visible, float distance, float vertical, float horizontal) answer = Ask(new Vector3(x, y, z));
        Assert.Equal(is_visible, answer.is_visible);
        Assert.Equal(2, answer.distance, 3);
        Assert.Equal(0.5f, answer.vertical, 2);
        Assert.Equal(horizontal, answer.horizontal, 2);
    }

    [Fact]
    public void What_stands_between_hides_and_the_last_to_let_go_ends_it()
    {
        BoxCollider wall = new GameObject("wall").AddComponent<BoxCollider>();
        wall.Transform.Position = new Vector3(0, 0, 1);
        wall.Size = new Vector3(0.5f);
        App.RunFrame();
        Assert.False(Ask(new Vector3(0, 0, 2)).is_visible);

        CameraRaycastAdapter adapter = new GameObject("asks").AddComponent<CameraRaycastAdapter>();
        adapter.Transform.Position = new Vector3(1, 0, 2);
        // The line to (1, 0, 2) passes the wall at x 0.5, outside its half width of 0.25, so the
        // adapter sees its place.
        for (int i = 0; i < 3; i++)
        {
            App.RunFrame();
            m_handler.Instance?.Flush(m_camera);
        }
        Assert.True(adapter.IsVisible);
        CameraRaycaster.Handler second = CameraRaycaster.Instantiate();
        m_handler.Release();
        // Releasing the same handler twice counts once, or the second handler would lose its
        // instance here.
        m_handler.Release();
        Assert.NotNull(CameraRaycaster.Instance);
        second.Release();
        Assert.Null(CameraRaycaster.Instance);
        App.RunFrame();
        Assert.False(adapter.IsVisible);
        Assert.Equal(float.MaxValue, adapter.Distance);
    }
}
