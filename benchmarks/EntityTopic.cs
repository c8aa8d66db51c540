/*
 * Runs the same cycle of adding, replacing and removing on entities in a pool and on plain objects
 * in lists, then compares reading through a group with reading through a list. Run creates the
 * groups and entities once and passes the entities to ChangeComponents, while MeasurePlainLists
 * makes its own objects and as many lists as there are groups. Each cycle ends in the state in
 * which it began, so it can be repeated.
 */
using Nexo.Entities;

namespace Benchmarks;

/// <summary>
/// Compares the speed of entities and groups with that of plain objects and lists that do the same work, for 10,000 entities.
/// </summary>
internal sealed class EntityTopic : Topic
{
    private const int EntityCount = 10_000;
    private static readonly TestComponent Shared = new();

    private const int ChangedComponentIndex = 1;
    public override string Name => "entities";

    public override void Run(ResultTable table)
    {
        var pool = new Pool("Bench", ["A", "B", "C", "D"]);
        // Component 0 is present from the start, component 1 comes and goes, and nothing adds 2 or
        // 3. So the entities enter and leave three of the groups, while the one that requires 1
        // and 2 stays empty.
        Matcher[] matchers = [Matcher.AllOf(0, 1), Matcher.AllOf(1), Matcher.AllOf(1, 2), Matcher.AllOf(0).AnyOf(1, 3)];
        var groups = Array.ConvertAll(matchers, pool.GetGroup);
        // ToArray creates the entities once; a lazy query would create new ones at each
        // enumeration.
        var entities = Enumerable.Range(0, EntityCount).Select(_ => pool.CreateEntity().Add(0, Shared)).ToArray();
        table.Measure(
            $"add, replace and remove a component of {EntityCount:N0} entities, with {groups.Length} groups",
            () => ChangeComponents(pool, entities));
        MeasurePlainLists(table, groups.Length);

        // ChangeComponents has removed this component again, and without it the first group, which
        // requires 0 and 1, would have no entities to read.
        foreach (var entity in entities)
        {
            entity.Add(ChangedComponentIndex, new TestComponent { Value = 1 });
        }

        var sum = 0;
        table.Measure("read a component of all entities in a group", () =>
        {
            foreach (var entity in groups[0].Entities)
            {
                sum += ((TestComponent)entity.Get(ChangedComponentIndex)).Value;
            }
        });
        var objects = entities.Select(static _ => new PlainObject { Value = new TestComponent { Value = 1 } }).ToList();
        table.Measure("read a property of all objects in a list", () =>
        {
            foreach (var item in objects)
            {
                sum += item.Value!.Value;
            }
        });
    }

    private static void ChangeComponents(Pool pool, Entity[] entities)
    {
        foreach (var entity in entities)
        {
            entity.Add(ChangedComponentIndex, pool.Take<TestComponent>(ChangedComponentIndex));
        }

        foreach (var entity in entities)
        {
            entity.Replace(ChangedComponentIndex, pool.Take<TestComponent>(ChangedComponentIndex));
        }

        foreach (var entity in entities)
        {
            entity.Remove(ChangedComponentIndex);
        }
    }

    /// <summary>Measures adding plain objects to lists and removing them again, for comparison with entities in groups.</summary>
    private static void MeasurePlainLists(ResultTable table, int listCount)
    {
        var lists = Enumerable.Range(0, listCount).Select(static _ => new List<PlainObject>()).ToArray();
        var objects = Enumerable.Range(0, EntityCount).Select(static _ => new PlainObject()).ToArray();
        table.Measure($"the same with plain objects and {listCount} lists", () =>
        {
            foreach (var item in objects)
            {
                item.Value = new TestComponent();
                foreach (var list in lists)
                {
                    list.Add(item);
                }
            }

            foreach (var item in objects)
            {
                item.Value = new TestComponent();
            }

            // Going backwards, RemoveAt takes the last element each time, index 9,999 first, and
            // shifts nothing. The lists are empty afterwards, so in the next pass the index of an
            // object again matches its position in them.
            for (var i = EntityCount - 1; i >= 0; i--)
            {
                objects[i].Value = null;
                foreach (var list in lists)
                {
                    list.RemoveAt(i);
                }
            }
        });
    }

    private sealed class TestComponent : IComponent
    {
        public int Value { get; set; }
    }

    private sealed class PlainObject
    {
        public TestComponent? Value { get; set; }
    }
}
