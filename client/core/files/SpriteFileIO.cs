namespace Tavrin.Client.Core;

/// <summary>Pictures made at run time, as enciphered PNG files.</summary>
public static class SpriteFileIO
{
    public static bool Exists(string path) => FileIO.IsExistFilePath(path);

    /// <summary>Returns at once; the file is written by a worker unless the token is cancelled before.</summary>
    public static void Write(string path, Sprite? sprite, CancellationToken cancellation_token = default)
    {
        if (sprite == null || sprite.Texture == null)
            return;
        byte[] picture = sprite.Texture.EncodePng();
        App.Current.Background.Run(() =>
        {
            if (!cancellation_token.IsCancellationRequested)
                FileIO.WriteFilePath(path, picture);
        });
    }

    /// <summary>None when there is no picture, or it is damaged, or the token was cancelled.</summary>
    public static Operation<Sprite?> Read(string path, CancellationToken cancellation_token = default) =>
        App.Current.Background.Run(() =>
        {
            if (cancellation_token.IsCancellationRequested || FileIO.ReadFilePath(path).data is not { } picture)
                return null;
            try
            {
                // Unpacked here, not when it is first drawn: a damaged one would stay clear then, and nobody would make it anew.
                (int width, int height) = Pictures.Measure(picture);
                var texture = new Texture(width, height, Pictures.Decode(picture));
                return cancellation_token.IsCancellationRequested ? null : new Sprite(texture);
            }
            catch (InvalidDataException)
            {
                return null;
            }
        });

    /// <summary>Frees the texture of a sprite that was made at run time.</summary>
    public static void Dispose(this Sprite? sprite)
    {
        if (sprite != null)
            EngineObject.Destroy(sprite.Texture);
    }
}
