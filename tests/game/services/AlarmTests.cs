using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

public sealed class AlarmTests : IDisposable
{
    private readonly StillFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AnAlarmRingsOnceWhenItsTimeIsOver()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(AlarmProvider)] = new AlarmProvider() });
        var alarms = GameServices.GetAlarm();
        var rung = new List<ulong>();
        AlarmProvider.OnAlarm += rung.Add;
        Assert.Equal(0ul, alarms.setAlarm(Clock.UtcNow, TimeSpan.FromSeconds(5)));
        Assert.Equal(1ul, alarms.setAlarm(Clock.UtcNow.AddMinutes(1), TimeSpan.FromSeconds(5)));

        _farm.Host.Run(4.5);
        Assert.Empty(rung);
        _farm.Host.Run(2);
        Assert.Equal([0ul], rung);
        Assert.Equal((true, TimeSpan.Zero), (alarms.isExpired(0), alarms.remainingTime(0)));
        _farm.Host.Run(60);
        Assert.Equal([0ul, 1ul], rung);
    }
}
