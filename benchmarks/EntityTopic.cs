using Nexo.Entities;

namespace Benchmarks;

/// <summary>Compares entities and groups with plain objects and lists that do the same work, for 10,000 entities.</summary>
internal sealed class EntityTopic : Topic
{
    private const int Count = 10_000;
    private static readonly Data Shared = new();

    public override string Name => "entities";

    public override void Run(Table table)
    {
        var pool = new Pool("Bench", ["A", "B", "C", "D"]);
        var groups = new[] { Matcher.AllOf(0, 1), Matcher.AllOf(1), Matcher.AllOf(1, 2), Matcher.AllOf(0).AnyOf(1, 3) }.Select(pool.GetGroup).ToArray();
        var entities = Enumerable.Range(0, Count).Select(_ => pool.CreateEntity().Add(0, Shared)).ToArray();
        table.Measure($"add, replace and remove a component on {Count:N0} entities, four groups", () =>
        {
            foreach (var entity in entities)
            {
                entity.Add(1, pool.Take<Data>(1));
            }

            foreach (var entity in entities)
            {
                entity.Replace(1, pool.Take<Data>(1));
            }

            foreach (var entity in entities)
            {
                entity.Remove(1);
            }
        });

        var lists = groups.Select(_ => new List<Plain>()).ToArray();
        var things = Enumerable.Range(0, Count).Select(_ => new Plain()).ToArray();
        table.Measure("the same on plain objects that are added to and taken from four lists", () =>
        {
            foreach (var thing in things)
            {
                thing.Value = new Data();
                foreach (var list in lists)
                {
                    list.Add(thing);
                }
            }

            foreach (var thing in things)
            {
                thing.Value = new Data();
            }

            for (var i = Count - 1; i >= 0; i--)
            {
                things[i].Value = null;
                foreach (var list in lists)
                {
                    list.RemoveAt(i);
                }
            }
        });

        foreach (var entity in entities)
        {
            entity.Add(1, new Data { Value = 1 });
        }

        var sum = 0;
        table.Measure("walk a group and read a component", () =>
        {
            foreach (var entity in groups[0].Entities)
            {
                sum += ((Data)entity.Get(1)).Value;
            }
        });
        var plain = entities.Select(_ => new Plain { Value = new Data { Value = 1 } }).ToList();
        table.Measure("walk a plain list and read a field", () =>
        {
            foreach (var thing in plain)
            {
                sum += thing.Value!.Value;
            }
        });
    }

    private sealed class Data : IComponent
    {
        public int Value { get; set; }
    }

    private sealed class Plain
    {
        public Data? Value { get; set; }
    }
}
