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
    public void APinIsCachedForItsPlayerForSevenDays()
    {
        SignIn();
        var preferences = new NexoPreferences();
        CompliancePinCache CreateCache() => new(preferences, new ComplianceService(Services), Services);
        var pin = Await(CreateCache().Get()).SuccessValue;
        Assert.Equal(8, pin.Length);
        Assert.DoesNotContain(
            Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories), file => AtomicFile.ReadText(file).Contains(pin));

        TimeUtil.OverrideDateTimeUtc = TimeUtil.CurrentDateTime().AddDays(7).AddSeconds(-2);
        Assert.Equal(pin, Await(CreateCache().Get()).SuccessValue);

        TimeUtil.OverrideDateTimeUtc = TimeUtil.CurrentDateTime().AddSeconds(4);
        var next = Await(CreateCache().Get()).SuccessValue;
        Assert.NotEqual(pin, next);

        TimeUtil.OverrideDateTimeUtc = TimeUtil.CurrentDateTime().AddDays(-30);
        var afterClockChange = Await(CreateCache().Get()).SuccessValue;
        Assert.NotEqual(next, afterClockChange);

        SignIn(124);
        Assert.NotEqual(afterClockChange, Await(CreateCache().Get()).SuccessValue);
        Assert.Equal(ComplianceServiceUtils.ClientSideErrorCodePreconditions, CreateCache().Get(new Pid(124)).Result.ErrorValue.Code);
    }

    [Theory]
    [InlineData("data", "en_US", "/data?playerPin=p%26&locale=en_US")]
    [InlineData("/a b/c", "", "/a%20b/c?playerPin=p%26")]
    [InlineData(null, null, "?playerPin=p%26")]
    public void ThePortalUrlContainsThePlayerAndTheirPin(string? path, string? locale, string expectedEnd) =>
        Assert.Equal(
            $"{ComplianceUtils.PortalUrl}/#/app/5/player/77{expectedEnd}",
            ComplianceUtils.PortalUrlAutoLogin(5, new Pid(77), "p&", path, locale));
}
