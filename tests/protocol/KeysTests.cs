/*
 * Checks the cipher, the request signature, the two hashes and the number ranges of item ids. Seal
 * works on finished JSON bytes: it puts the real nonce in the place of RequestBaseNonce and fills
 * in the signature, so a request must carry that base number before it is written.
 * ValidateSignature then judges the bytes as they arrive.
 */
using System.Text;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Protocol;

public class KeysTests
{
    /// <summary>
    /// Padding is added even to a full block, which is why 16 bytes grow to 32 while 15 still fit
    /// into 16.
    /// </summary>
    [Theory]
    [InlineData(1, 16)]
    [InlineData(15, 16)]
    [InlineData(16, 32)]
    public void The_cipher_fills_whole_blocks_and_repeats_exactly(int size, int stored)
    {
        byte[] content = new byte[size];
        Cryptography.Result first = Cryptography.Encrypto(content);
        Assert.Equal(stored, first.length);
        // Equal content must give equal bytes, so nothing random may enter the cipher.
        Assert.Equal(first.ToArray(), Cryptography.Encrypto(content).ToArray());
        Assert.Equal(content, Cryptography.Decrypto(first.ToArray()).ToArray());
    }

    [Fact]
    public void What_does_not_decrypt_is_nothing()
    {
        byte[][] damaged =
        [
            [],
            new byte[15],
            new byte[16],
            Encoding.UTF8.GetBytes("a plain text of 32 characters ..."),
        ];
        // Failure shows as a Result whose data is null, not as an exception.
        Assert.All(damaged, bytes => Assert.Null(Cryptography.Decrypto(bytes).data));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    [InlineData(9_223_372_036_854_775_807)]
    public void A_sealed_request_carries_its_number_and_verifies(long nonce)
    {
        // The body imitates the header's fields, so a search that hit this text instead of the
        // header would spoil the post or the signature.
        var request = new ApiTavrinRequestChatTeamPost { postBody = "\"nonce\":324983150 \"signature\":\"" };
        request.requestHeader.nonce = HTTPSignature.RequestBaseNonce;
        byte[] body = Json.WriteBytes(request);
        byte[] sealed_body = HTTPSignature.Seal(body, nonce);

        ApiTavrinRequestChatTeamPost arrived = Json.Read<ApiTavrinRequestChatTeamPost>(sealed_body)!;
        Assert.Equal((nonce, request.postBody), (arrived.requestHeader.nonce, arrived.postBody));
        Assert.Equal(28, arrived.requestHeader.signature.Length);
        // The nonce takes the place of nine digits, and 28 characters fill the empty signature.
        // With nonce 5 the body grows by 1 - 9 + 28 = 20 bytes.
        Assert.Equal(body.Length - 9 + nonce.ToString().Length + 28, sealed_body.Length);
        Assert.True(HTTPSignature.ValidateSignature(sealed_body));
        // JSON may write a slash as \/, and a signature written that way must still verify.
        Assert.True(
            HTTPSignature.ValidateSignature(
                Encoding.UTF8.GetBytes(
                    Encoding
                        .UTF8.GetString(sealed_body)
                        .Replace(arrived.requestHeader.signature, arrived.requestHeader.signature.Replace("/", "\\/"))
                )
            )
        );
    }

    [Fact]
    public void A_changed_or_unsigned_body_does_not_verify()
    {
        byte[] body = HTTPSignature.InsertSignature(Json.WriteBytes(new ApiTavrinResponseUserLogin()))!;
        string text = Encoding.UTF8.GetString(body);
        string[] forged =
        [
            text.Replace("\"errorCode\":0", "\"errorCode\":1"),
            text.Replace("\"signature\":\"", "\"signature\":\"A"),
            text[..^30],
            "{}",
            "{\"signature\":\"\"}",
            "{\"signature\":\"*** this is no base64 text ***\"}",
            "{\"signature\":\"unfinished",
        ];
        // The untouched body has to pass, or the refusals below would prove nothing.
        Assert.True(HTTPSignature.ValidateSignature(body));
        Assert.All(forged, other => Assert.False(HTTPSignature.ValidateSignature(Encoding.UTF8.GetBytes(other)), other));
    }

    [Fact]
    public void Hashes_have_their_known_values()
    {
        var code = new HashCode128();
        code.Combine(1);
        code.Combine(1);
        // Each Combine moves the earlier state up by 12 bits, three hex digits, so 1 and 1 give
        // 1001, which is 4097.
        Assert.Equal("00000000000000000000000000001001", code.ToString());
        var pair = new HashCode128();
        pair.Combine(code);
        code.Reset();
        code.Combine(0);
        code.Combine(4097);
        // Combining a whole hash equals combining its upper half, 0, and then its lower half,
        // 4097.
        Assert.Equal(code, pair);
        code.Combine(long.MinValue);
        code.Combine(0);
        // The top bit of long.MinValue crosses into the upper half as 800, without spreading its
        // sign.
        Assert.Equal("00000000000008000000001001000000", code.ToString());

        var hash = new XXHash(42);
        Assert.Equal(hash.GetHash(7), new XXHash(42).GetHash(7));
        Assert.NotEqual(hash.GetHash(7), hash.GetHash(8));
        Assert.All(Enumerable.Range(0, 1000), data => Assert.InRange(hash.Range(2.8f, 3.2f, data), 2.8f, 3.2f));
    }

    [Fact]
    public void Item_ids_fall_into_their_categories()
    {
        // The category is the id divided by 10,000,000 and the subcategory the id divided by
        // 100,000.
        Assert.Equal((6, 601), (ItemID.GetCategory(60100101), ItemID.GetSubCategory(60100101)));
        Assert.Equal((69_999_999, 10_199_999), (ItemID.GetCategoryLastID(6), ItemID.GetSubCategoryLastID(1, 101)));
        Assert.Equal(60_200_000, ItemID.GetSubCategoryFirstID(6, 602));
        // A short subcategory is completed by its category: 6 and 2 mean 602.
        Assert.Equal(60_200_000, ItemID.GetSubCategoryFirstID(6, 2));
    }
}
