using System.Linq;
using Microsoft.CodeAnalysis;

namespace Entities;

/// <summary>A component class, and the source code of the members generated for it.</summary>
internal sealed record Kind(string Type, string Name, bool IsFlag, bool IsUnique, string Parameters, string Arguments, string Settings)
{
    private const string Ending = "Component";

    private static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat
        .AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    public string Flag => $$"""
                public bool is{{Name}} { get => entity.Has(GameComponentIds.{{Name}}); set => Write(entity, GameComponentIds.{{Name}}, {{Name}}Flag, value); }
                public Entity Is{{Name}}(bool value) => Write(entity, GameComponentIds.{{Name}}, {{Name}}Flag, value);

        """;

    public string Accessors => $$"""
                public {{Type}} {{Small}} => ({{Type}})entity.Get(GameComponentIds.{{Name}});
                public bool has{{Name}} => entity.Has(GameComponentIds.{{Name}});
                public Entity Add{{Name}}({{Parameters}}) => entity.Add(GameComponentIds.{{Name}}, New{{Name}}(entity, {{Arguments}}));
                public Entity Replace{{Name}}({{Parameters}}) => entity.Replace(GameComponentIds.{{Name}}, New{{Name}}(entity, {{Arguments}}));
                public Entity Remove{{Name}}() => entity.Remove(GameComponentIds.{{Name}});

        """;

    public string Maker => $$"""
            private static {{Type}} New{{Name}}(Entity entity, {{Parameters}})
            {
                var component = entity.Pool.Take<{{Type}}>(GameComponentIds.{{Name}});
                {{Settings}}
                return component;
            }

        """;

    public string Unique => $$"""
                public Entity? {{Small}}Entity => pool.GetGroup(GameMatcher.{{Name}}).SingleEntity;
                public {{Type}} {{Small}} => Uniques.GetOwner(pool.{{Small}}Entity, "{{Small}}").{{Small}};
                public bool has{{Name}} => pool.{{Small}}Entity != null;
                public Entity Set{{Name}}({{Parameters}})
                {
                    Uniques.RequireNoOwner(pool, pool.{{Small}}Entity, "{{Small}}", typeof({{Type}}));
                    return pool.CreateEntity().Add{{Name}}({{Arguments}});
                }

                public Entity Replace{{Name}}({{Parameters}}) => pool.{{Small}}Entity?.Replace{{Name}}({{Arguments}}) ?? pool.Set{{Name}}({{Arguments}});
                public void Remove{{Name}}() => pool.DestroyEntity(Uniques.GetOwner(pool.{{Small}}Entity, "{{Small}}"));

        """;

    private string Small => char.ToLowerInvariant(Name[0]) + Name.Substring(1);

    public static Kind Of(INamedTypeSymbol type)
    {
        var fields = type.GetMembers().OfType<IFieldSymbol>().Where(static field => !field.IsStatic && !field.IsImplicitlyDeclared)
            .Select(static field => (Type: field.Type.ToDisplayString(Full), field.Name, New: "new" + char.ToUpperInvariant(field.Name[0]) + field.Name.Substring(1)))
            .ToArray();
        return new Kind(
            type.Name,
            type.Name.EndsWith(Ending) ? type.Name.Substring(0, type.Name.Length - Ending.Length) : type.Name,
            fields.Length == 0,
            type.GetAttributes().Any(static one => one.AttributeClass?.Name == "UniqueAttribute"),
            string.Join(", ", fields.Select(static field => $"{field.Type} {field.New}")),
            string.Join(", ", fields.Select(static field => field.New)),
            string.Join(" ", fields.Select(static field => $"component.{field.Name} = {field.New};")));
    }
}
