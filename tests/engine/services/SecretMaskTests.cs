/*
 * Checks that values under secret names become [Redacted] in JSON and in addresses. A name counts
 * only as a key, so "accessToken" as a list item stays.
 */
using Xunit;

namespace Nexo.Tests.Services;

public sealed class SecretMaskTests
{
    /// <summary>
    /// An object under a secret key is replaced whole, and JSON inside a string is masked too. Text
    /// that breaks off or is not JSON ends in "…".
    /// </summary>
    [Theory]
    [InlineData("""{"code": 5, "pin":"1234", "a":[{"secret":{"b":[1]}, "c":1.50}]}""", """{"code": 5, "pin":"[Redacted]", "a":[{"secret":"[Redacted]", "c":1.50}]}""")]
    [InlineData("""["accessToken",{"access_token":1,"Set-Cookie":null}]""", """["accessToken",{"access_token":"[Redacted]","Set-Cookie":"[Redacted]"}]""")]
    [InlineData("""{"detail":"{\"token\":\"ä\",\"n\":2}","text":"{0} eggs"}""", """{"detail":"{\"token\":\"[Redacted]\",\"n\":2}","text":"{…"}""")]
    [InlineData("""{"n":1,"token":"abc""", """{"n":1,"token":"[Redacted]"…""")]
    [InlineData("""{"n":1,"tok""", """{"n":1…""")]
    [InlineData("token=abc", "…")]
    public void MaskJsonHidesSecrets(string json, string expected) => Assert.Equal(expected, SecretMask.MaskJson(json));

    /// <summary>
    /// Parameters after "#" are masked as well, but "token=1" in a path is not a parameter.
    /// </summary>
    [Theory]
    [InlineData("https://a.example/pin?code=5&session_id=7&x=token", "https://a.example/pin?code=5&session_id=[Redacted]&x=token")]
    [InlineData("https://a.example/token=1", "https://a.example/token=1")]
    [InlineData("https://a.example/#/player/7?playerPin=1234&locale=de", "https://a.example/#/player/7?playerPin=[Redacted]&locale=de")]
    public void MaskUrlHidesSecrets(string url, string expected) => Assert.Equal(expected, SecretMask.MaskUrl(url));
}
