using System;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Entities;

/// <summary>A component class, and the source code of the members generated for it.</summary>
/// <param name="Name">The name of the class without the suffix "Component".</param>
/// <param name="IsFlag">Whether the component has no fields, so that an entity either has it or does not.</param>
/// <param name="IsUnique">Whether only one entity at a time may have the component.</param>
/// <param name="Parameters">The declarations of a parameter for each field.</param>
/// <param name="Arguments">The names of these parameters.</param>
/// <param name="Assignments">Statements that assign the parameters to the fields.</param>
internal sealed record ComponentInfo(
    string Type, string Name, bool IsFlag, bool IsUnique, string Parameters, string Arguments, string Assignments)
{
    private const string ClassNameEnding = "Component";

    private static readonly SymbolDisplayFormat FullTypeName = SymbolDisplayFormat.FullyQualifiedFormat
        .AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    /// <summary>
    /// The source code of the entity members for a component without fields. They read and change whether an entity has the component.
    /// </summary>
    public string FlagMembers => $$"""
                public bool is{{Name}} { get => entity.Has(GameComponentIds.{{Name}}); set => SetFlag(entity, GameComponentIds.{{Name}}, {{Name}}Flag, value); }
                public Entity Is{{Name}}(bool value) => SetFlag(entity, GameComponentIds.{{Name}}, {{Name}}Flag, value);

        """;

    /// <summary>
    /// The source code of a static field that stores the only object of a component without fields. All entities share this object.
    /// </summary>
    public string FlagInstance => $"    private static readonly {Type} {Name}Flag = new();\n";

    /// <summary>The source code of the entity members that read, add, replace and remove a component with fields.</summary>
    public string DataMembers => $$"""
                public {{Type}} {{CamelCaseName}} => ({{Type}})entity.Get(GameComponentIds.{{Name}});
                public bool has{{Name}} => entity.Has(GameComponentIds.{{Name}});
                public Entity Add{{Name}}({{Parameters}}) => entity.Add(GameComponentIds.{{Name}}, New{{Name}}(entity, {{Arguments}}));
                public Entity Replace{{Name}}({{Parameters}}) => entity.Replace(GameComponentIds.{{Name}}, New{{Name}}(entity, {{Arguments}}));
                public Entity Remove{{Name}}() => entity.Remove(GameComponentIds.{{Name}});

        """;

    /// <summary>The source code of a method that reuses or creates a component object and sets its fields.</summary>
    public string FactoryMethod => $$"""
            private static {{Type}} New{{Name}}(Entity entity, {{Parameters}})
            {
                var component = entity.Pool.Take<{{Type}}>(GameComponentIds.{{Name}});
                {{Assignments}}
                return component;
            }

        """;

    /// <summary>The source code of the pool members that get and change a singleton component, which at most one entity may have.</summary>
    public string PoolMembers => $$"""
                public Entity? {{CamelCaseName}}Entity => pool.GetGroup(GameMatcher.{{Name}}).SingleEntity;
                public {{Type}} {{CamelCaseName}} =>
                    UniqueComponents.RequireOwner(pool.{{CamelCaseName}}Entity, "{{CamelCaseName}}").{{CamelCaseName}};
                public bool has{{Name}} => pool.{{CamelCaseName}}Entity != null;
                public Entity Set{{Name}}({{Parameters}})
                {
                    UniqueComponents.RequireNoOwner(pool, pool.{{CamelCaseName}}Entity, "{{CamelCaseName}}", typeof({{Type}}));
                    return pool.CreateEntity().Add{{Name}}({{Arguments}});
                }

                public Entity Replace{{Name}}({{Parameters}}) => pool.{{CamelCaseName}}Entity?.Replace{{Name}}({{Arguments}}) ?? pool.Set{{Name}}({{Arguments}});
                public void Remove{{Name}}() =>
                    pool.DestroyEntity(UniqueComponents.RequireOwner(pool.{{CamelCaseName}}Entity, "{{CamelCaseName}}"));

        """;

    private string CamelCaseName => char.ToLowerInvariant(Name[0]) + Name.Substring(1);

    public static ComponentInfo FromType(INamedTypeSymbol type)
    {
        var fields = type.GetMembers().OfType<IFieldSymbol>()
            .Where(static field => !field.IsStatic && !field.IsImplicitlyDeclared)
            .Select(static field => (Type: field.Type.ToDisplayString(FullTypeName), field.Name, Parameter: GetParameterName(field.Name)))
            .ToArray();
        var hasEnding = type.Name.EndsWith(ClassNameEnding, StringComparison.Ordinal);
        var name = hasEnding ? type.Name.Substring(0, type.Name.Length - ClassNameEnding.Length) : type.Name;
        return new ComponentInfo(
            type.Name,
            name,
            IsFlag: fields.Length == 0,
            IsUnique: type.GetAttributes().Any(static attribute => attribute.AttributeClass?.Name == "UniqueAttribute"),
            Parameters: string.Join(", ", fields.Select(static field => $"{field.Type} {field.Parameter}")),
            Arguments: string.Join(", ", fields.Select(static field => field.Parameter)),
            Assignments: string.Join(" ", fields.Select(static field => $"component.{field.Name} = {field.Parameter};")));
    }

    private static string GetParameterName(string field) => "new" + char.ToUpperInvariant(field[0]) + field.Substring(1);
}
