/*
 * Writes sprites to disk and reads them back, whole, damaged, missing and cancelled. Both
 * directions finish while frames run: a write is awaited by watching for its file, a read through
 * the operation it returns. An unusable file gives null instead of an exception.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

public class SpriteFileIOTests : ClientTest
{
    [Fact]
    public void A_picture_comes_back_as_it_was()
    {
        string path = FileIO.CreateTempPath("pictures/0123");
        var picture = new Texture(3, 2, [1, 2, 3, 0xff000004, 0xff000005, 0xff0000ff]);
        SpriteFileIO.Write(path, new Sprite(picture), CancellationToken.None);
        FramesUntil(() => SpriteFileIO.Exists(path));

        Sprite sprite = Read(path)!;
        Assert.Equal((new Vector2(3, 2), new Vector2(0.5f)), (sprite.Place.Size, sprite.Pivot));
        Assert.Equal(0xff0000ff, sprite.Texture!.Pixels[5]);
        Texture texture = sprite.Texture;
        // The sprite that was read owns its texture, so disposing it destroys the texture too.
        sprite.Dispose();
        Assert.True(texture.IsDestroyed);

        FileIO.WriteFileStringPath(path, "no picture");
        Assert.Null(Read(path));
        Assert.Null(Read(path + "4"));
        Assert.Null(Read(path, is_cancelled: true));
        // The unreadable file is still there, and neither reading nor writing left another beside
        // it.
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(path)!));
    }

    [Fact]
    public void A_picture_that_is_damaged_in_its_middle_is_none()
    {
        string path = FileIO.CreateTempPath("pictures/4567");
        // The 1024 pixels all differ, for example 0xff001eef for i = 1, so the file has a sizeable
        // body for the changed byte to fall in.
        var picture = new Texture(32, 32, [.. Enumerable.Range(0, 32 * 32).Select(i => 0xff000000 | (uint)i * 7919 % 0xffffff)]);
        SpriteFileIO.Write(path, new Sprite(picture), CancellationToken.None);
        FramesUntil(() => SpriteFileIO.Exists(path));
        Assert.NotNull(Read(path));

        byte[] file = File.ReadAllBytes(path);
        // Flips a single bit. The read before this proves that the file was good until then.
        file[file.Length / 2] ^= 1;
        File.WriteAllBytes(path, file);
        Assert.Null(Read(path));
    }

    private Sprite? Read(string path, bool is_cancelled = false)
    {
        Operation<Sprite?> reading = SpriteFileIO.Read(path, new CancellationToken(is_cancelled));
        FramesUntil(() => reading.IsDone);
        return reading.Result;
    }
}
