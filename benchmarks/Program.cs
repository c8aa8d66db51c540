using Benchmarks;

var wanted = args.FirstOrDefault() ?? "";
var topics = typeof(Topic).Assembly.GetTypes()
    .Where(t => t.IsSubclassOf(typeof(Topic)))
    .Select(t => (Topic)Activator.CreateInstance(t)!)
    .Where(t => t.Name.Contains(wanted, StringComparison.OrdinalIgnoreCase))
    .OrderBy(t => t.Name, StringComparer.Ordinal);
foreach (var topic in topics)
{
    Console.WriteLine(topic.Name);
    topic.Details = [.. args.Skip(1)];
    topic.Run(new Table());
}
