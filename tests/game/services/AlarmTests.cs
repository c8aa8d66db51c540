/*
 * Runs two alarms on a manually advanced farm and collects the IDs they raise, to check that each
 * is raised once, and only after its start time plus its duration has passed.
 */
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
        var firstAlarm = alarms.setAlarm(Clock.UtcNow, TimeSpan.FromSeconds(5));
        var secondAlarm = alarms.setAlarm(Clock.UtcNow.AddMinutes(1), TimeSpan.FromSeconds(5));
        Assert.Equal((0ul, 1ul), (firstAlarm, secondAlarm));

        _farm.Host.Run(4.5);
        Assert.Empty(raisedAlarms);

        _farm.Host.Run(2);
        Assert.Equal([firstAlarm], raisedAlarms);
        Assert.True(alarms.isExpired(firstAlarm));
        Assert.Equal(TimeSpan.Zero, alarms.remainingTime(firstAlarm));

        // The farm has now run 66.5 seconds, past the second alarm's 60 + 5 = 65. The first ID is
        // still listed a single time.
        _farm.Host.Run(60);
        Assert.Equal([firstAlarm, secondAlarm], raisedAlarms);
    }
}
