using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

public sealed class AlarmTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AnAlarmIsRaisedOnceWhenItsTimeIsOver()
    {
        ServiceLocator.Instance.LoadServices(new() { [typeof(AlarmProvider)] = new AlarmProvider() });
        var alarms = GameServices.GetAlarm();
        var raisedAlarms = new List<ulong>();
        AlarmProvider.OnAlarm += raisedAlarms.Add;
        Assert.Equal(0ul, alarms.setAlarm(Clock.UtcNow, TimeSpan.FromSeconds(5)));
        Assert.Equal(1ul, alarms.setAlarm(Clock.UtcNow.AddMinutes(1), TimeSpan.FromSeconds(5)));

        _farm.Host.Run(4.5);
        Assert.Empty(raisedAlarms);
        _farm.Host.Run(2);
        Assert.Equal([0ul], raisedAlarms);
        Assert.True(alarms.isExpired(0));
        Assert.Equal(TimeSpan.Zero, alarms.remainingTime(0));

        _farm.Host.Run(60);
        Assert.Equal([0ul, 1ul], raisedAlarms);
    }
}
