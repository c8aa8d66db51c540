using Xunit;

namespace Nexo.Tests;

public sealed class ClockTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void OnlyWhatIsDoneAsOfAnEarlierMomentGoesByIt()
    {
        var present = _host.Now.UtcDateTime;
        var evening = present.AddHours(-8);
        var (here, inOlder, elsewhere, rings) = (default(DateTime), default(DateTime), default(DateTime), 0);
        Clock.RunAt(evening, () =>
        {
            var other = new Thread(() => elsewhere = Clock.UtcNow);
            other.Start();
            other.Join();
            Clock.RunAt(evening.AddHours(-1), () => inOlder = Clock.UtcNow);
            here = Clock.UtcNow;
            Clock.Source.CreateTimer(_ => rings++, null, TimeSpan.FromSeconds(1), Timeout.InfiniteTimeSpan);
        });

        Assert.Equal((evening, evening.AddHours(-1), present, present), (here, inOlder, elsewhere, Clock.UtcNow));
        _host.Run(2);
        Assert.Equal(1, rings);
    }
}
