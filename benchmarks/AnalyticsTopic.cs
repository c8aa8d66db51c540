using System.Diagnostics;
using Microsoft.Data.Sqlite;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Vrelworks.Framework.Services.Analytics.Events.Buffers;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Benchmarks;

/// <summary>The way of the studio's events from the game to the disk.</summary>
internal sealed class AnalyticsTopic : Topic
{
    private const int InOneFrame = 1_000;
    private const int Queued = 10_000;
    private static readonly Dictionary<string, string?> Values = new() { ["type"] = "shop", ["step"] = "open", ["item"] = "tomato" };

    public override string Name => "studio analytics";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost();
        MeasureCalls(table, host);

        // The first time compiles what the second measures.
        MeasureDisk(new Table(), host, "first");
        MeasureDisk(table, host, "second");
    }

    private static void MeasureCalls(Table table, HeadlessHost host)
    {
        var config = new VAConfig().SetApplicationId("farm").SetUserId("ann").SetApplicationVersion("1").SetBufferType(BufferType.AsyncThreadSqlite);
        foreach (var name in (string[])["fps", "gold", "xp_level", "xp", "capacity", "ms_timestamp", "board_size", "game_index"])
        {
            config.AddToPayload(name, static () => "12");
        }

        var start = Stopwatch.GetTimestamp();
        VA.Init(config);
        table.Row("start, with the first installation to report", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);
        var times = new List<double>();
        for (var i = 0; i < 30; i++)
        {
            start = Stopwatch.GetTimestamp();
            for (var j = 0; j < InOneFrame; j++)
            {
                VA.TrackEvent("ui", Values);
            }

            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            host.Frame();
            Thread.Sleep(20);
        }

        table.Row($"{InOneFrame:N0} events in one frame", times.Order().ElementAt(times.Count / 2), 0, 4);
    }

    private static void MeasureDisk(Table table, HeadlessHost host, string name)
    {
        var session = new Session(new DictionaryFile("benchmark"));
        var events = Enumerable.Range(0, Queued)
            .Select(_ => EventFactory.CreateEvent(session, EventType.Event, new Dictionary<string, string?>(Values), "ui", 0, VA.Config, null)).ToArray();
        var known = InsertPlainly(Path.Combine(host.DataFolder, name + ".plain"), events);
        table.Row($"serialise, encrypt and insert {Queued:N0} events", known, 0);

        var config = new VAConfig().SetWorkerThreadFpsFrequency(240);
        var buffer = new BufferThreadedSqlite(name, config, new Nobody());
        buffer.KickQueue();
        buffer.Send(events[0]);
        while (Count(host, name) < 1)
        {
            Thread.Sleep(5);
        }

        var start = Stopwatch.GetTimestamp();
        Array.ForEach(events, buffer.Send);
        while (buffer.HasPendingEvents() || Count(host, name) <= Queued)
        {
            Thread.Sleep(1);
        }

        table.Row("the same through the buffer", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0, Math.Round(known * 1.5));
        start = Stopwatch.GetTimestamp();
        buffer.DestroyBuffer();
        table.Row("end an idle buffer", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0, 10);
    }

    private static double InsertPlainly(string path, Event[] events)
    {
        var start = Stopwatch.GetTimestamp();
        using var converter = new RijndaelConverter(Secrets.Get("analytics-key"), Convert.FromHexString(Secrets.Get("analytics-iv")));
        using var connection = new SqliteConnection($"Data Source={path};Pooling=False");
        connection.Open();
        using var create = new SqliteCommand("create table vevent (vevent_id integer primary key, data blob not null, dateline_utc integer)", connection);
        create.ExecuteNonQuery();
        using var transaction = connection.BeginTransaction();
        using var insert = new SqliteCommand("insert into vevent (data, dateline_utc) values (@data, 1)", connection, transaction);
        var data = insert.Parameters.Add("@data", SqliteType.Text);
        foreach (var ev in events)
        {
            data.Value = converter.Encrypt(ev.ToJson());
            insert.ExecuteNonQuery();
        }

        transaction.Commit();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static long Count(HeadlessHost host, string name)
    {
        using var connection = new SqliteConnection($"Data Source={Path.Combine(host.DataFolder, name + ".db")};Pooling=False");
        connection.Open();
        using var count = new SqliteCommand("select count(*) from vevent", connection);
        try
        {
            return (long)count.ExecuteScalar()!;
        }
        catch (SqliteException)
        {
            // The worker is just making the table, or writing.
            return 0;
        }
    }

    private sealed class Nobody : IHttpAdapter
    {
        public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
        {
        }

        public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
        {
        }
    }
}
