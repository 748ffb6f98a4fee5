/*
 * Checks that SceneTable refuses a misspelt scene name, key or tag and says where it stands.
 */
namespace Tavrin.Tests.Client.Shell;

public sealed class SceneTableTests
{
    [Theory]
    [InlineData("""{"name": "Bot"}""")]
    [InlineData("""{"name": "Title", "scene_tag": ["PreLogin"]}""")]
    [InlineData("""{"name": "Title", "scene_tags": ["PreLogon"]}""")]
    public void A_word_that_nobody_knows_is_told_with_its_line(string entry)
    {
        InvalidDataException problem = Assert.Throws<InvalidDataException>(() => new SceneTable($"[\n{{\"name\": \"Boot\"}},\n{entry}\n]"));
        Assert.StartsWith("content/scenes/scenes.json:3: ", problem.Message);
    }
}
