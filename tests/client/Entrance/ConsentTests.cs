/*
 * Runs the consent commands against a local test server with canned answers. The shared Call
 * helper queues an answer, sends the command's request, runs frames until it is done and lets the
 * command judge the response. The tests then look at the consent values and flags in the core, at
 * the error code, or at what the server received.
 */
using System.Text;
using Tavrin.Client.Corvane;
using Tavrin.Engine;
using Tavrin.Tests.Client.Network;
using static Tavrin.Client.Corvane.CorvaneCore;

namespace Tavrin.Tests.Client.Entrance;

public sealed class ConsentTests : ClientTest
{
    private readonly TestServer m_server = new();
    private readonly CorvaneCore m_core = new();

    public ConsentTests() => m_core.SetBaseData(m_server.Address + "/", "key", env_prefix: "", "7", on_finished: null);

    public override void Dispose()
    {
        // The app goes first, so the server is still there while the client shuts down.
        base.Dispose();
        m_server.Dispose();
    }

    private bool Call(ICorvaneCommand command, string answer, int status = 200)
    {
        // The answer must be queued before the request goes out, or the server could be asked with
        // nothing to give.
        m_server.Next.Enqueue(TestServer.Http(answer, status));
        WebRequest request = command.Request(m_core)!;
        // The answer takes real time, which no number of frames measures, so the usual limit of
        // 600 is lifted.
        FramesUntil(() => request.IsDone, int.MaxValue);
        return command.ResponseCheck(m_core, request);
    }

    [Fact]
    public void Only_a_one_is_a_yes()
    {
        Assert.True(
            Call(
                new CorvaneCommand_ConsentInfosGet(),
                """{"ok":true,"results":{"user_id":"7","details":[{"consent_type":1,"consent_flg":1},{"consent_type":2,"consent_flg":2}]}}"""
            )
        );
        // Type 2 has the flag 2, which counts as no. As a record exists, the player needn't be
        // asked.
        Assert.Equal(
            (true, false, false),
            (m_core.GetConsentValue(ConsentType.Analysis), m_core.GetConsentValue(ConsentType.Advertisement), m_core.IsRequiredOpen)
        );
        Assert.Equal("/consent_infos?user_id=7", m_server.Paths.Single());
    }

    [Fact]
    public void A_player_without_a_record_is_asked()
    {
        // A 404 counts as a successful check here: it means that the player is new.
        Assert.True(Call(new CorvaneCommand_ConsentInfosGet(), """{"ok":false}""", 404));
        Assert.True(m_core.IsRequiredOpen && m_core.IsNewRegister);
    }

    [Fact]
    public void The_overview_is_no_choice()
    {
        m_core.SetAllConsentValue(true);
        m_core.ToggleConsentValue(ConsentType.Advertisement);
        Assert.True(Call(new CorvaneCommand_ConsentInfosUpload(), """{"ok":true}"""));
        // Only types 1 and 2 are sent, though all values were set. The toggle turned type 2 from 1
        // to 0.
        Assert.Equal(
            """{"user_id":"7","details":[{"consent_type":1,"consent_flg":1},{"consent_type":2,"consent_flg":0}]}""",
            Encoding.UTF8.GetString(m_server.Calls.Single().Body)
        );
    }

    /// <summary>
    /// The code tells how far the answer got. A readable refusal keeps SUCCESS although the check
    /// fails, the 503 is recognized by its status, and an entry without an address has a code of
    /// its own.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":false}""", 200, ErrorCode.SUCCESS)]
    [InlineData("", 200, ErrorCode.RESPONSE_IS_EMPTY)]
    [InlineData("<html>", 200, ErrorCode.RESPONSE_PARSE_ERROR)]
    [InlineData("{}", 503, ErrorCode.HTTP_SERVER_MAINTENANCE)]
    [InlineData("""{"ok":true,"results":[{"consent_type":1}]}""", 200, ErrorCode.CORVANE_TERM_URL)]
    public void Failed_answers_have_codes(string answer, int status, int code)
    {
        var command = new CorvaneCommand_TermURLGet();
        Assert.False(Call(command, answer, status));
        Assert.Equal(code, command.GetErrorCode());
    }
}
