/*
 * Tests how long and for whom CompliancePinCache keeps a PIN, and how the portal URL is built from
 * it. GetPin creates a new cache for each call, so an unchanged PIN proves that it was read from
 * storage and not from memory. The tests move the clock by overriding the time in TimeUtil.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Dodarido.Dedididaza;
using Quenza.Qdk.Dodarido.Dedididaza.Impl;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class PinTests : BackendTestBase
{
    [Fact]
    public void APinIsCachedForSevenDays()
    {
        SignIn();
        var pin = GetPin();
        Assert.Equal(8, pin.Length);

        // This time is taken after the PIN was stored, so it lies slightly behind the real expiry.
        // The two seconds on either side absorb the difference.
        var expiryTime = TimeUtil.CurrentDateTime().AddDays(7);
        TimeUtil.OverrideDateTimeUtc = expiryTime.AddSeconds(-2);
        Assert.Equal(pin, GetPin());

        TimeUtil.OverrideDateTimeUtc = expiryTime.AddSeconds(2);
        Assert.NotEqual(pin, GetPin());
    }

    /// <summary>The actual age of the cached PIN is then unknown.</summary>
    [Fact]
    public void ANewPinIsRequestedIfTheClockWasSetBack()
    {
        SignIn();
        var pin = GetPin();
        TimeUtil.OverrideDateTimeUtc = TimeUtil.CurrentDateTime().AddDays(-30);
        Assert.NotEqual(pin, GetPin());
    }

    [Fact]
    public void EachPlayerHasTheirOwnPin()
    {
        const long OtherPlayerId = 124;
        SignIn(123);
        var pin = GetPin();
        // The stored PIN of the first player is still there, so a cache that ignored the player
        // would return it here.
        SignIn(OtherPlayerId);
        Assert.NotEqual(pin, GetPin());

        // Only an application can request the PIN of a certain player.
        var error = CreateCache().Get(new Pid(OtherPlayerId)).Result.ErrorValue;
        // Even the player's own id is rejected when it is passed explicitly.
        Assert.Equal(ComplianceServiceUtils.ClientSideErrorCodePreconditions, error.Code);
    }

    [Fact]
    public void ACachedPinIsNotReadableOnDisk()
    {
        SignIn();
        var pin = GetPin();
        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories);
        // Without any file, the next check would pass without having looked at anything.
        Assert.NotEmpty(files);
        Assert.DoesNotContain(files, file => AtomicFile.ReadText(file).Contains(pin, StringComparison.Ordinal));
    }

    /// <summary>
    /// A missing leading slash is added, slashes inside the path stay unescaped, and an empty or
    /// null locale is left out.
    /// </summary>
    [Theory]
    [InlineData("data", "en_US", "/data?playerPin=p%26&locale=en_US")]
    [InlineData("/a b/c", "", "/a%20b/c?playerPin=p%26")]
    [InlineData(null, null, "?playerPin=p%26")]
    public void ThePortalUrlContainsThePlayerAndTheirPin(string? path, string? locale, string expectedEnd) =>
        Assert.Equal(
            $"{ComplianceUtils.PortalUrl}/#/app/5/player/77{expectedEnd}",
            ComplianceUtils.PortalUrlAutoLogin(appId: 5, new Pid(77), pin: "p&", path, locale));

    /// <summary>Returns the PIN as after a restart of the game: from a new cache, which first reads the stored PIN.</summary>
    private string GetPin() => Await(CreateCache().Get()).SuccessValue;

    private CompliancePinCache CreateCache() => new(new NexoPreferences(), new ComplianceService(Services), Services);
}
