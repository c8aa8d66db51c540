namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Describes a table. The first column is the primary key.</summary>
public sealed class SqliteTable
{
    public SqliteTable(string tableName, string primaryKeyName, SqliteFieldType primaryKeyType)
    {
        name = tableName;
        primaryKey = new SqliteField(primaryKeyName, primaryKeyType);
        fields.Add(primaryKey);
    }

    /// <summary>Creates a copy of a table description in which no column can be null.</summary>
    public SqliteTable(SqliteTable copyTable)
        : this(copyTable.name, copyTable.primaryKey.name, copyTable.primaryKey.type) =>
        fields.AddRange(copyTable.fields.Skip(1).Select(static field => new SqliteField(field.name, field.type)));

    public string name { get; }

    public SqliteField primaryKey { get; }

    public List<SqliteField> fields { get; } = [];

    /// <summary>The names of the columns that can be null.</summary>
    public List<string> nullables { get; } = [];

    public void AddField(string fieldName, SqliteFieldType fieldType, bool isNullable = false)
    {
        fields.Add(new SqliteField(fieldName, fieldType));
        if (isNullable)
        {
            nullables.Add(fieldName);
        }
    }

    public SqliteField? GetField(string fieldName) => fields.Find(field => field.name == fieldName);

    public string GetCreateCommand()
    {
        var columns = fields.Where(field => field.name != primaryKey.name)
            .Select(field => $", '{field.name}' {field.sqliteNativeType} {(nullables.Contains(field.name) ? "NULL" : "NOT NULL")}");
        return $"CREATE TABLE IF NOT EXISTS '{name}' ('{primaryKey.name}' {primaryKey.sqliteNativeType} PRIMARY KEY{string.Concat(columns)});";
    }

    /// <summary>Returns the first error in the columns of a row, or null if they are valid.</summary>
    public string? ValidateSchema(IEnumerable<SqliteField?> validateFields) =>
        validateFields.Select(Validate).FirstOrDefault(static fault => fault != null);

    /// <summary>Returns the reason why a column cannot be used to find a row by its primary key, or null if it can be used.</summary>
    public string? ValidatePrimaryKey(SqliteField index)
    {
        if (index.name != primaryKey.name)
        {
            return $"[SQLITE] schema validation failed in table {name}: index {index.name} does not match primary key {primaryKey.name}";
        }

        if (index.type != primaryKey.type)
        {
            return $"[SQLITE] schema validation failed in table {name}: "
                + $"index type {index.type} does not match primary key type {primaryKey.type}";
        }

        return null;
    }

    private string? Validate(SqliteField? field)
    {
        if (field == null)
        {
            return $"[SQLITE] schema validation failed in table {name}";
        }

        var expectedField = GetField(field.name);
        if (expectedField == null)
        {
            return $"[SQLITE] schema validation failed in table {name}: field {field.name} not found";
        }

        if (field.type != expectedField.type)
        {
            return $"[SQLITE] type {field.type} for field {field.name} in table {name} does not match expected type {expectedField.type}";
        }

        return null;
    }
}
